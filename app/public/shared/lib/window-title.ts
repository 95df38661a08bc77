/** What a page calls itself in the title bar: its title without the app's name. */
export function pageNameOf(title: string): string {
  return title.replaceAll('Velmora', '').replace(/^[\s–—-]+|[\s–—-]+$/g, '');
}
