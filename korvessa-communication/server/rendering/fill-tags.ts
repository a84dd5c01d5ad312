/** What the tags of a campaign stand for. */
export type Tags = (name: string) => string | undefined;

const TAG = /\{\{\s*([\w-]+)\s*\}\}/g;

/** Puts in what the tags stand for, once: a value that holds tags itself stays as it is. Unknown ones vanish. */
export const fillTags = (text: string, tags: Tags, write = (value: string): string => value): string =>
  text.replace(TAG, (_tag, name: string) => write(tags(name) ?? ""));
