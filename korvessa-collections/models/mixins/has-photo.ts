import type { ClassOf } from "korvessa-collections/helpers/mix";

type Picture = Readonly<{ url?: string | undefined }>;

/** Records with a picture, or with the usual one in its place. */
const hasPhoto =
  ({ defaultUrl }: Readonly<{ defaultUrl: string }>) =>
  <Base extends ClassOf<{ picture?: Picture | undefined }>>(base: Base) =>
    class HasPhoto extends base {
      photo(): this["picture"] {
        return this.picture;
      }

      photoUrl(): string {
        return this.picture?.url || defaultUrl;
      }
    };

export default hasPhoto;
