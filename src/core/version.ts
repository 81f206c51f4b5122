/** What this build is, as the vendor's support asks for it. */
export const TAMRIX_VERSION = '4399';
export const versionDate = '26/08/2025 20:39';
export const lastUpdater = 'Tamrix';
