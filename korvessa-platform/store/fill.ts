import { type SqlConnection, type SqlValue, isDuplicate } from "korvessa-platform/store/engine";
import { FILLED_AT_ONCE, type Plan, type TableLayout } from "korvessa-platform/store/plan";

/** A table whose plan can change. */
export interface ChangingLayout<Self> extends TableLayout {
  readonly name: string;
  /** Stores another plan, and with it a new version. */
  change(connection: SqlConnection, plan: Plan): Self;
  /** The same version with another plan. */
  withPlan(plan: Plan): Self;
  save(connection: SqlConnection): void;
  createIndexes(connection: SqlConnection): void;
}

/** Hands some more of the documents that were there before their index to `index`, and notes how far it has come. */
export function fillFurther<Self extends ChangingLayout<Self>>(
  layout: Self,
  connection: SqlConnection,
  index: (number: number, json: unknown, keys: readonly SqlValue[]) => void,
): Self {
  const { filling } = layout.plan;
  if (!filling) return layout;
  const rows = connection.all(
    `SELECT number, document FROM ${layout.table} WHERE number > ? ORDER BY number LIMIT ${FILLED_AT_ONCE}`,
    [filling.to],
  );
  const odd = new Set<string>();
  let to = filling.to;
  for (const [number, document] of rows) {
    to = Number(number);
    const json: unknown = JSON.parse(String(document));
    const keys = layout.keys(json);
    for (const path of layout.newlyOdd(keys)) odd.add(path);
    index(to, json, keys);
  }
  const plan: Plan = { ...layout.plan, odd: [...layout.plan.odd, ...odd], filling: { ...filling, to } };
  if (rows.length < FILLED_AT_ONCE) {
    const { filling: _done, ...filled } = plan;
    const next = layout.change(connection, filled);
    next.createIndexes(connection);
    return next;
  }
  if (odd.size > 0) return layout.change(connection, plan);
  const next = layout.withPlan(plan);
  next.save(connection);
  return next;
}

/** Creates the unique indexes but those that stored documents already break. */
export function createUniqueIndexes(
  { name, plan }: Readonly<{ name: string; plan: Plan }>,
  create: (fields: readonly string[]) => void,
): void {
  for (const fields of plan.unique) {
    try {
      create(fields);
    } catch (error) {
      if (!isDuplicate(error)) throw error;
      console.error(
        `${name} holds documents with the same ${fields.join(" and ")}: that these are unique is enforced from the first start after they are gone`,
      );
    }
  }
}
