/** Makes a value once for each object; it goes with the object. */
export function oncePer<Key extends object, Value>(make: (key: Key) => Value): (key: Key) => Value {
  const made = new WeakMap<Key, { value: Value }>();
  return key => {
    const known = made.get(key);
    if (known) return known.value;
    const value = make(key);
    made.set(key, { value });
    return value;
  };
}

/** Asks once for each argument; for the length of one task, so that no answer grows old. */
export function askOnce<Argument, Answer>(ask: (argument: Argument) => Answer): typeof ask {
  const answers = new Map<Argument, Answer>();
  return argument => {
    if (!answers.has(argument)) answers.set(argument, ask(argument));
    return answers.get(argument) as Answer;
  };
}
