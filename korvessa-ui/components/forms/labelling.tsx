import { createContext, useContext } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";

/** What ties the control of a field to the texts around it, for those who hear the page or click on the label. */
export type Labelling = Readonly<{
  id: string;
  "aria-labelledby"?: string | undefined;
  "aria-describedby"?: string | undefined;
  "aria-invalid"?: true | undefined;
}>;

const LabellingContext = createContext<Labelling | undefined>(undefined);

export const Labelled = LabellingContext.Provider;

/** For what stands in a field beside its control, or for the members of a group that is labelled as a whole. */
export const Unlabelled = ({ children }: Readonly<{ children?: ReactNode }>) => (
  <LabellingContext value={undefined}>{children}</LabellingContext>
);

/** The attributes by which a control is the one of the field around it; none outside of a field. */
export const useLabelling = (): Labelling | undefined => useContext(LabellingContext);
