import type { Rule } from "korvessa-styles/sheets/definition";
import variables from "korvessa-styles/styles/variables";
import { clsx } from "korvessa-vendor/clsx";
import type { ReactNode } from "korvessa-vendor/react";

// What the controls of this folder have in common.

export const transition = variables.inputTransition;

export const wrapper: Rule = {
  display: "inline-block",
  maxWidth: "100%",
  // Why it is so has to be read.
  "&.disabled > :not(.help-text), &.loading > :not(.help-text)": { opacity: 0.6 },
  "& .help-text": { margin: "5px 0 0", fontSize: "0.85em", color: "var(--quiet)" },
};

type HelpTextProps = Readonly<{ id: string; disabled?: boolean | undefined; children: ReactNode }>;

export const HelpText = ({ id, disabled = false, children }: HelpTextProps) => (
  <p id={id} className={clsx("help-text", disabled && "disabled")}>
    {children}
  </p>
);
