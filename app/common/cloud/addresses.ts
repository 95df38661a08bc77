// Where the maker is found. ".example" can never be registered: until a release sets the real addresses here,
// no stranger can receive a password.
export const MAKER_SITE_URL = 'https://morvantine.example';
export const MAKER_SERVICE_URL = 'https://cloud.morvantine.example';
