/** Windows knows by it that a running app and the installer's shortcuts belong together. */
export const APP_ID = 'com.morvantine.velmora';
