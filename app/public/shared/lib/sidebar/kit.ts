/** The page globals that the rail uses where the page has them; some pages load only the icons. */
export const kit: Partial<Pick<typeof globalThis, 'thongBao' | 'hoiDialog'>> = globalThis;
