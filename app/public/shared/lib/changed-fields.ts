const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);

/**
 * What the fields of a form held when they agreed with the server, so that a save carries only what was changed here
 * and undoes nothing that somebody else has changed meanwhile.
 */
export class ChangedFields<Form extends object> {
  private agreed: Partial<Form> = {};

  agree(form: Partial<Form>): void {
    this.agreed = { ...form };
  }

  in(form: Form): Partial<Form> {
    const names = Object.keys(form) as (keyof Form)[];
    const changed = names.filter(name => !isSame(form[name], this.agreed[name]));
    return Object.fromEntries(changed.map(name => [name, form[name]])) as Partial<Form>;
  }

  /** Sends the changes. Without an answer nobody knows what the server has, and they count as changed until the next save. */
  async send<Answer>(changes: Partial<Form>, call: () => Promise<Answer>): Promise<Answer> {
    for (const name of Object.keys(changes) as (keyof Form)[]) delete this.agreed[name];
    const answer = await call();
    Object.assign(this.agreed, changes);
    return answer;
  }
}
