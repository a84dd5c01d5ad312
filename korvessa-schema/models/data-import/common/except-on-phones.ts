import { isCordova } from "korvessa-platform/environment";
import type { Definition } from "korvessa-platform/schema/schema";

/** Fields that the phone app's schemas lack: it shows the state of imports and changes none. All are optional. */
export function exceptOnPhones<const Fields extends Definition>(fields: Fields): Fields;
export function exceptOnPhones(fields: Definition): Definition {
  return isCordova ? {} : fields;
}
