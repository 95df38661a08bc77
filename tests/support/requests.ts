// biome-ignore lint/suspicious/noExplicitAny: tests compare replies as they come
export type Reply = { status: number; data: any };

/** "GET /api/videos"; a body goes out as JSON, form data as it is. A reply that is no JSON comes as text. */
export type Call = (route: string, body?: unknown) => Promise<Reply>;

export const callerOf =
  (url: string): Call =>
  async (route, body) => {
    const [method = 'GET', path = '/'] = route.split(' ');
    const isForm = body instanceof FormData;
    const response = await fetch(url + path, {
      method,
      ...(body !== undefined && { body: isForm ? body : JSON.stringify(body) }),
      ...(body !== undefined && !isForm && { headers: { 'content-type': 'application/json' } }),
    });
    const text = await response.text();
    const isJson = response.headers.get('content-type')?.includes('json');
    return { status: response.status, data: isJson ? JSON.parse(text) : text };
  };

/** For requests that must succeed: gives what came back, and throws a refusal. */
export const surely =
  (call: Call) =>
  async <Answer>(route: string, body?: unknown): Promise<Answer> => {
    const { status, data } = await call(route, body);
    if (status >= 400) throw new Error(`${route}: ${status} ${data.error ?? data}`);
    return data;
  };

/** A form as pages send it. */
export function formOf(fields: Record<string, string | File>): FormData {
  const form = new FormData();
  for (const [name, value] of Object.entries(fields)) form.append(name, value);
  return form;
}
