/** The names of this machine that no other one can reach it by. */
export const LOOPBACK: readonly string[] = ['127.0.0.1', '::1', 'localhost'];
