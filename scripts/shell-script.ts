import * as maker from '../app/common/cloud/addresses.ts';

/** A shell script as pages hand it out: with the maker's addresses in its {{PLACES}}, and with LF line ends. */
export function fillShellScript(source: string, values: Record<string, string> = { ...maker }): string {
  return source.replaceAll('\r\n', '\n').replace(/\{\{(\w+)\}\}/g, (place, name: string) => {
    const value = values[name];
    if (value === undefined) throw new Error(`No value for ${place}`);
    return value;
  });
}
