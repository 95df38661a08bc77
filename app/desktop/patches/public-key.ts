/** The public half of the pair with which the publisher signs patches. Until a release sets it, none is accepted. */
export const KHOA_CONG_KHAI = `-----BEGIN PUBLIC KEY-----
MCowBQYDK2VwAyEAmOuZMuUrp6+sOdK3Q4opRyQHK0zpy0d2ZqzCNpM9iEE=
-----END PUBLIC KEY-----`;
