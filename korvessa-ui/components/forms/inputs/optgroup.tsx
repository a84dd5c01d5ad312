/*
 * Passes its label, children and data-cy straight to the browser's optgroup.
 */
import type { ReactNode } from "korvessa-vendor/react";

type Props = Readonly<{ label: string; children?: ReactNode; "data-cy"?: string | undefined }>;

export const OptGroup = (props: Props) => <optgroup {...props} />;
