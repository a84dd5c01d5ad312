/*
 * Draws the button that saves a form, by way of the shared Button. Either `pristine` or
 * `submitting` is enough to disable it, so nothing is sent without a change or twice while an
 * answer is awaited.
 */
import { Button } from "korvessa-ui/components/forms/fields/button/button";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";

type Props = Readonly<{
  label?: string;
  submitting: boolean;
  pristine: boolean;
  styleName: StyleName;
  "data-cy": string;
}>;

/** Ends a form. It waits for a change, and for the answer. */
export const SaveButton = ({ label = "Save", submitting, pristine, styleName, "data-cy": dataCy }: Props) => (
  <div className="form-actions">
    <Button
      {...styleName("button")}
      isAppButton
      label={label}
      loading={submitting}
      disabled={submitting || pristine}
      data-cy={dataCy}
    />
  </div>
);
