/*
 * Exports the handler that salesAnalysis builds for the key cluster_customers.
 */
import { salesAnalysis } from './shared/salesAnalysis';

export default salesAnalysis('cluster_customers');
