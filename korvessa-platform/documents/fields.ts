import type { Document, FieldChoice } from "korvessa-platform/documents/types";
import { type Fields, isFields } from "korvessa-platform/ejson";

/** The named fields by their first name: each whole, or only some fields in it. */
type Tree = Map<string, Tree | "whole">;

/** A field that is named as a whole stays whole when one inside it is named too. */
function makeTree(paths: readonly string[]): Tree {
  const tree: Tree = new Map();
  for (const path of paths) {
    const names = path.split(".");
    const last = names.pop() ?? "";
    let branch: Tree | undefined = tree;
    for (const name of names) {
      const next: Tree | "whole" = branch.get(name) ?? new Map();
      if (next === "whole") {
        branch = undefined;
        break;
      }
      branch.set(name, next);
      branch = next;
    }
    branch?.set(last, "whole");
  }
  return tree;
}

const hasFieldsInside = (value: unknown): boolean => Array.isArray(value) || isFields(value);

/** In lists each element is chosen from; those without fields go when fields are named, and stay otherwise. */
function choose(value: unknown, tree: Tree, isKept: boolean): unknown {
  if (Array.isArray(value)) {
    const elements: unknown[] = isKept ? value.filter(hasFieldsInside) : value;
    return elements.map((element) => choose(element, tree, isKept));
  }
  return isFields(value) ? chooseFrom(value, tree, isKept) : value;
}

function chooseFrom(fields: Fields, tree: Tree, isKept: boolean): Fields {
  const chosen: Fields = {};
  for (const name of Object.keys(fields)) {
    const branch = tree.get(name);
    const value = fields[name];
    if (branch === undefined ? !isKept : branch === "whole" && isKept) chosen[name] = value;
    else if (branch instanceof Map && (!isKept || hasFieldsInside(value)))
      chosen[name] = choose(value, branch, isKept);
  }
  return chosen;
}

/** Keeps the fields at the paths, or all others. What is chosen still belongs to the document. */
export function fieldChooser(paths: readonly string[], isKept: boolean): (fields: Fields) => Fields {
  const tree = makeTree(paths);
  return (fields) => chooseFrom(fields, tree, isKept);
}

type Chooser = (document: Document) => Document;

/** A schema's choice is asked for by each of its readers. */
const compiled = new WeakMap<FieldChoice, Chooser>();

/**
 * Compiles a choice of fields: the named ones with 1, or all but the named ones with 0. The id always stays.
 * What is chosen still belongs to the document.
 */
export function compileFields(fields: FieldChoice): Chooser {
  let chooser = compiled.get(fields);
  if (!chooser) compiled.set(fields, (chooser = compile(fields)));
  return chooser;
}

function compile(fields: FieldChoice): Chooser {
  const paths = Object.keys(fields).filter((path) => path !== "_id");
  const isKept = paths.length > 0 ? Boolean(fields[paths[0] ?? ""]) : Boolean(fields["_id"]);
  const other = paths.find((path) => Boolean(fields[path]) !== isKept);
  if (other !== undefined) throw new TypeError(`Fields are either named or left out, not both: "${other}"`);
  const choose = fieldChooser(paths, isKept);
  return (document) => Object.assign({ _id: document._id }, choose(document));
}

export const chooseFields = (document: Document, fields: FieldChoice): Document =>
  compileFields(fields)(document);
