import { withoutFormNotes } from "korvessa-ui/components/forms/inputs/element";
import type { FormNotes } from "korvessa-ui/components/forms/inputs/element";
import { useLabelling } from "korvessa-ui/components/forms/labelling";
import type { SwitchProps } from "korvessa-vendor/antd";
import { lazy, Suspense } from "korvessa-vendor/react";

const KitSwitch = lazy(() => import("korvessa-ui/components/shared/kit/switch"));

export type SwitchInputProps = SwitchProps & FormNotes;

export const SwitchInput = (props: SwitchInputProps) => {
  const labelling = useLabelling();
  return (
    <Suspense>
      <KitSwitch checkedChildren="ON" unCheckedChildren="OFF" {...labelling} {...withoutFormNotes(props)} />
    </Suspense>
  );
};

export default SwitchInput;
