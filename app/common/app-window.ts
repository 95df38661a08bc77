/** Whether a user agent is that of one of the app's own windows: they name their shell in it. */
export const trongApp = (userAgent: string): boolean => userAgent.includes('Electron/');
