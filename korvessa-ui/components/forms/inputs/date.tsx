/*
 * A one-line Input whose type stays "date" whatever the caller passes.
 */
import { Input } from "korvessa-ui/components/forms/inputs/input";
import type { InputProps } from "korvessa-ui/components/forms/inputs/input";

export const Date = (props: InputProps) => <Input {...props} type="date" />;
