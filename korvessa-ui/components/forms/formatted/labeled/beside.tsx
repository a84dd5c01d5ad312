/*
 * Draws an optional icon and further content outside the field's labelling; an `icon` of "user"
 * becomes the name "fal fa-user".
 */
import { Unlabelled } from "korvessa-ui/components/forms/labelling";
import { Icon } from "korvessa-ui/components/shared/icon";
import type { ReactNode } from "korvessa-vendor/react";

type Props = Readonly<{ icon?: string | undefined; children?: ReactNode }>;

/** What follows the control in a field's frame. */
export const Beside = ({ icon, children }: Props) => (
  <Unlabelled>
    {icon && <Icon name={`fal fa-${icon}`} />}
    {children}
  </Unlabelled>
);
