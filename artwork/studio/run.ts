import { build } from 'esbuild';
import { launchBrowser } from '../../tests/support/browser.ts';
import { startStudioServer } from './server.ts';
import { ARTWORK } from './services.ts';

/** Runs the `run` that a few lines export in the studio's page. Their imports start in the artwork folder. */
export async function runInStudio<Result>(contents: string): Promise<Result> {
  const stdin = { contents, resolveDir: ARTWORK };
  const { outputFiles } = await build({ stdin, bundle: true, write: false, globalName: 'recipe' });
  const [server, browser] = await Promise.all([startStudioServer(), launchBrowser()]);
  try {
    const page = await browser.newPage();
    page.on('console', message => message.type() !== 'warning' && console.log(message.text()));
    page.on('pageerror', error => console.error(error));
    await page.goto(server.url);
    await page.addScriptTag({ content: outputFiles[0]!.text });
    return await page.evaluate<Result>('recipe.run()');
  } finally {
    await browser.close();
    server.stop();
  }
}
