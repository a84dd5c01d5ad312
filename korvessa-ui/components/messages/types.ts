import type { mapActions } from "korvessa-ui/components/shared/messages/actions";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { PartProps } from "korvessa-ui/composers/with-widget-data/get-css-styles-builder";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { ClassValue } from "korvessa-vendor/clsx";

export type Message = RecordIn<"messages">;
export type Forum = RecordIn<"messages-forums">;
export type Actions = ReturnType<typeof mapActions>;

/** What every level of a message board hands on to the next. */
export type BoardProps = Readonly<{
  communityId?: string | null | undefined;
  /** The reader; nobody for a visitor. */
  personId?: string | null | undefined;
  forum?: Forum | undefined;
  forumId?: string | undefined;
  /** How deep members can reply. */
  maxLevel?: number | undefined;
  /** Whether the event's rules let the reader write here. */
  mayWrite?: boolean | undefined;
  css?: ((part: string, classNames: readonly ClassValue[]) => PartProps | undefined) | undefined;
  styleName?: StyleName | undefined;
  widgetConfig?: RecordIn<"widgetConfigs"> | undefined;
  destroy: Actions["destroy"];
  pin: Actions["pin"];
  toggleLiked: Actions["toggleLiked"];
  updateReadCount: Actions["updateReadCount"];
  /** Notes that the reader has written an answer. */
  updateLastTypedAt?: ((answered: Readonly<{ messageId: string }>) => unknown) | undefined;
}>;
