/*
 * A one-line Input whose type stays "email" whatever the caller passes.
 */
import { Input } from "korvessa-ui/components/forms/inputs/input";
import type { InputProps } from "korvessa-ui/components/forms/inputs/input";

export const Email = (props: InputProps) => <Input {...props} type="email" />;
