/*
 * Exports the handler that salesAnalysis builds for the key apply_learning.
 */
import { salesAnalysis } from './shared/salesAnalysis';

export default salesAnalysis('apply_learning');
