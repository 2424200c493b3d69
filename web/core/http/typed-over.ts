/** An empty field is sent as a text or as nothing. */
const textOf = (value: unknown): string => JSON.stringify(value === '' ? null : (value ?? null));

/**
 * What a form has changed, over the record as it is `now`: others may have changed the rest of it since the form was opened
 * with `before`. Without a record now, all that is in the form. Fields that mean something only `together`, such as an
 * amount and its currency, all come from one side.
 */
export function typedOver<Form extends object>(
  form: Form,
  before: object,
  now: object | undefined,
  together: readonly (keyof Form)[] = [],
): Form {
  const [then, today] = [before, now ?? {}] as [Partial<Form>, Partial<Form>];
  const isTyped = (field: keyof Form) => textOf(form[field]) !== textOf(then[field]);
  const areTyped = together.some(isTyped);
  const fields = (Object.keys(form) as (keyof Form)[]).map(field => {
    const isMine = isTyped(field) || !(field in today) || (areTyped && together.includes(field));
    return [field, (isMine ? form : today)[field]];
  });
  return Object.fromEntries(fields) as Form;
}
