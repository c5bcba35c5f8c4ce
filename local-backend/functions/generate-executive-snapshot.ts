/*
 * Serves the shared sales analysis that is called 'generate_executive_snapshot'.
 */
import { salesAnalysis } from './shared/salesAnalysis';

export default salesAnalysis('generate_executive_snapshot');
