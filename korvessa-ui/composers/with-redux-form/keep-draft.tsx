import { userId } from "korvessa-platform/accounts/current-user";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { memberOf } from "korvessa-utilities/common/operation";
import { useEffect } from "korvessa-vendor/react";
import { useForm } from "korvessa-vendor/react-final-form";

/** For this tab: who loads the page again, or comes back to it, finds what was typed. */
const storage = (): Storage | undefined => {
  try {
    return window.sessionStorage;
  } catch {
    // The browser is told to keep nothing.
    return undefined;
  }
};

const keyOf = (name: string): string => `draft ${name}`;

export const forgetDraft = (name: string): void => storage()?.removeItem(keyOf(name));

/** What was typed under this name, unless somebody else has typed it, who was signed in here before. */
export function readDraft(name: string, readerId = nonreactive(userId)): Readonly<Record<string, unknown>> {
  const kept: unknown = JSON.parse(storage()?.getItem(keyOf(name)) ?? "{}");
  const writerId = memberOf(kept, "writerId");
  const values = memberOf(kept, "values");
  if (writerId && writerId !== readerId) {
    forgetDraft(name);
    return {};
  }
  return typeof values === "object" && values !== null ? { ...values } : {};
}

export const writeDraft = (name: string, values: object, writerId = nonreactive(userId)): void =>
  storage()?.setItem(keyOf(name), JSON.stringify({ writerId, values }));

type Props = Readonly<{
  name: string;
  /** What is not to be kept, such as passwords. */
  except?: readonly string[];
}>;

/** Keeps what is typed into the form around it, under a name. */
export function KeepDraft({ name, except = [] }: Props): null {
  const form = useForm();
  const secret = except.join();
  useEffect(
    () =>
      form.subscribe(
        ({ values, dirty = false }) => {
          if (!dirty) return;
          const kept = Object.entries(values).filter(([field]) => !secret.split(",").includes(field));
          writeDraft(name, Object.fromEntries(kept));
        },
        { values: true, dirty: true },
      ),
    [form, name, secret],
  );
  return null;
}
