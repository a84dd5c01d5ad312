/*
 * Draws the kit's switch, which comes by a dynamic import, with the labelling of the field around
 * it. The caller's props are spread last, so their own texts for on and off win over the defaults.
 */
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { withoutFormNotes } from "korvessa-ui/components/forms/inputs/element";
import type { FormNotes } from "korvessa-ui/components/forms/inputs/element";
import { useLabelling } from "korvessa-ui/components/forms/labelling";
import type { SwitchProps } from "korvessa-vendor/antd";
import { Suspense } from "korvessa-vendor/react";

/**
 * Made once, outside of the component: a part made while drawing would be a new type each time and
 * lose its state.
 */
const KitSwitch = lazyPart(() => import("korvessa-ui/components/shared/kit/switch"));

export type SwitchInputProps = SwitchProps & FormNotes;

export const SwitchInput = (props: SwitchInputProps) => {
  const labelling = useLabelling();
  return (
    <Suspense>
      <KitSwitch checkedChildren="ON" unCheckedChildren="OFF" {...labelling} {...withoutFormNotes(props)} />
    </Suspense>
  );
};
