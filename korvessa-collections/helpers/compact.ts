/** Deletes the keys that hold no value; null is one. Answers the same object. */
export default function compact<Given extends object>(fields: Given): Given {
  for (const [key, value] of Object.entries(fields))
    if (value === undefined) Reflect.deleteProperty(fields, key);
  return fields;
}
