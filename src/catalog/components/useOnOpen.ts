export { useOnOpen } from '@/kit/dialogs/useOnOpen';
