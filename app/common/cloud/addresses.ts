// Where the maker is found. ".example" can never be registered: until a release sets the real addresses here,
// no stranger can receive a password.
export const MAKER_SITE_URL = 'https://morvantine.example';
export const MAKER_SERVICE_URL = 'https://cloud.morvantine.example';

/**
 * The public key (PEM; RSA or P-256) whose SHA-256 signature of the Mac installer lies beside it, as
 * "/tai-ve/cai-mac.sh.sig". Until a release sets it, the partners' Mac command runs no installer.
 */
export const MAKER_INSTALLER_KEY = '';

/** Installers, their feed, and the patches. */
export const MAKER_DOWNLOADS_URL = `${MAKER_SERVICE_URL}/tai-ve/`;
