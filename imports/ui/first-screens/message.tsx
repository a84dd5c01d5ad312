import type { PropsWithChildren } from "korvessa-vendor/react";

/** Stands where something will be. It shows itself only when that takes a while. */
export const Waiting = ({ children = "Loading …" }: PropsWithChildren) => (
  <p role="status" className="waiting">
    {children}
  </p>
);

/** Says that there is nothing, and what to do about it. */
export const Nothing = ({ children }: PropsWithChildren) => (
  <div role="status" className="nothing">
    {children}
  </div>
);

/** Says what went wrong. Screen readers read it at once. */
export const Problem = ({ children }: PropsWithChildren) => (
  <div role="alert" className="problem">
    {children}
  </div>
);
