export { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
