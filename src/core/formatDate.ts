export { formatDate } from '../platform/formatDate';
