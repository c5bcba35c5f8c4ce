export { closeWhenDone } from '@/kit/closeWhenDone';
