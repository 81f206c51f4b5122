/**
 * The services by their names, for records and the database, which lie below them. What these need of a service is an
 * interface beside the records, and the service adds itself beside its class:
 *
 *     declare module '../core/services' { interface Services { LessonsManager: LessonsForRecords } }
 *     export const lessonsManager = provide('LessonsManager', new LessonsManager());
 *
 * Code above the services imports them.
 */
// biome-ignore lint/suspicious/noEmptyInterface: the services fill it
export interface Services {}

const services: Partial<Services> = {};

export function provide<K extends keyof Services, S extends Services[K]>(name: K, service: S): S {
  services[name] = service;
  return service;
}

/** For those who may run before the services are there. */
export function serviceIfAny<K extends keyof Services>(name: K): Services[K] | undefined {
  return services[name];
}

export function service<K extends keyof Services>(name: K): Services[K] {
  const found = services[name];
  if (!found) throw new Error(`There is no service "${String(name)}"`);
  return found as Services[K];
}
