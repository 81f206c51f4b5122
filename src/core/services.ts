/**
 * Every service of the application by its name. Each one adds itself beside its class:
 *
 *     declare module '../core/services' { interface Services { LessonsManager: LessonsManager } }
 *     export const lessonsManager = provide('LessonsManager', new LessonsManager());
 *
 * Code above the services imports them directly; records and the database, which lie below, ask here.
 */
// biome-ignore lint/suspicious/noEmptyInterface: the services fill it
export interface Services {}

const services: Partial<Services> = {};

export function provide<K extends keyof Services>(name: K, service: Services[K]): Services[K] {
  services[name] = service;
  return service;
}

export function service<K extends keyof Services>(name: K): Services[K] {
  const found = services[name];
  if (!found) throw new Error(`There is no service "${String(name)}"`);
  return found as Services[K];
}
