import { callApiOrThrow } from '../../shared/lib/api.ts';

/** A reply without any field is a proxy's page, and says nothing about the account. */
export async function read<Data extends object>(path: string, fallback: string): Promise<Data> {
  const data = await callApiOrThrow<Data>(`/api/cloud${path}`, { fallback });
  if (Object.keys(data).length === 0) throw new Error(fallback);
  return data;
}

export const send = <Data>(path: string, body: object): Promise<Data & { note?: string }> =>
  callApiOrThrow(`/api/cloud${path}`, { body, fallback: 'Không thực hiện được.' });
