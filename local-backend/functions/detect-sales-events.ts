/*
 * Exports the handler that salesAnalysis builds for the key detect_sales_events.
 */
import { salesAnalysis } from './shared/salesAnalysis';

export default salesAnalysis('detect_sales_events');
