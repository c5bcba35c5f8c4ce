/*
 * Serves the shared sales analysis that is called 'generate_forecast'.
 */
import { salesAnalysis } from './shared/salesAnalysis';

export default salesAnalysis('generate_forecast');
