import { isFields } from '../../../common/fields.ts';

/** Every single field of a form by its path; the fields of a group, such as `bank`, stand one by one. */
function singleFields(form: object): Map<string, unknown> {
  const entries = Object.entries(form).flatMap(([name, value]) =>
    isFields(value)
      ? Object.entries(value).map(([member, part]) => [`${name}.${member}`, part] as const)
      : [[name, value] as const],
  );
  return new Map(entries);
}

function formOf(fields: Iterable<readonly [path: string, value: unknown]>): object {
  const form: Record<string, unknown> = {};
  for (const [path, value] of fields) {
    const [name = '', member] = path.split('.');
    form[name] = member === undefined ? value : { ...(form[name] as object), [member]: value };
  }
  return form;
}

/**
 * What the fields of a form held when they agreed with the server, so that a save carries only what was changed here
 * and undoes nothing that somebody else has changed meanwhile.
 */
export class ChangedFields<Form extends object> {
  /** As JSON, by path. */
  private agreed = new Map<string, string>();

  agree(form: Partial<Form>): void {
    this.agreed.clear();
    this.note(form);
  }

  in(form: Form): Partial<Form> {
    const changed = [...singleFields(form)].filter(
      ([path, value]) => JSON.stringify(value) !== this.agreed.get(path),
    );
    return formOf(changed) as Partial<Form>;
  }

  /** Sends the changes. Without an answer nobody knows what the server has, and they count as changed until the next save. */
  async send<Answer>(changes: Partial<Form>, call: () => Promise<Answer>): Promise<Answer> {
    for (const path of singleFields(changes).keys()) this.agreed.delete(path);
    const answer = await call();
    this.note(changes);
    return answer;
  }

  private note(form: Partial<Form>): void {
    for (const [path, value] of singleFields(form)) this.agreed.set(path, JSON.stringify(value));
  }
}
