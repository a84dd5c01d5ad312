import { Image } from "korvessa-ui/components/image/image";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";

/** Members see the event's own pages, where the system's picture would be a stranger. */
export const ErrorImage = () =>
  isAdmin ? <Image src="/packages/korvessa-styles/images/3wisemonkeys.svg" alt="" /> : null;
