/** The ".app" folder around an executable, or null for a program outside an app bundle. */
export function goiAppCua(duongChay: string): string | null {
  return /^(.*?\.app)\/Contents\/MacOS\/[^/]+$/.exec(duongChay)?.[1] ?? null;
}
