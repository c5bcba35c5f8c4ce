export { useOnOpen } from '@/kit/useOnOpen';
