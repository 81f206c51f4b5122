export * from '../platform/DateUtils';
