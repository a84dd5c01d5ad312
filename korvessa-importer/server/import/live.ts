import { videoService } from "korvessa-collections/collections/meetings/video/video-service";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type { ImportContext } from "korvessa-importer/server/import/context";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { Row } from "korvessa-importer/server/import/row";
import type { Fields } from "korvessa-platform/ejson";
import { MEETINGS_ZEMLO_MODE, MEETINGS_ZEMLO_MODE_NAMES } from "korvessa-utilities/constants/meetings";
import { toString } from "korvessa-vendor/lodash";

const { MEETING, WEBINAR } = MEETINGS_ZEMLO_MODE_NAMES;

/** What a column can say of how a live session is held. */
export const LIVE_MODES = `"${WEBINAR}" or "${MEETING}"`;

const MODES: ReadonlyMap<string, string> = new Map(
  [
    [WEBINAR, MEETINGS_ZEMLO_MODE.WEBINAR],
    [MEETING, MEETINGS_ZEMLO_MODE.GROUP_MEETING],
    ...Object.values(MEETINGS_ZEMLO_MODE).map((mode) => [mode, mode] as const),
  ].map(([name, mode]) => [name.toLowerCase(), mode]),
);

/** What makes a session live. */
export const LIVE = ["enabledForZEMLO", "meetingZEMLOMode"];

/** Whether live sessions can be held at all. */
export const hasVideoService = (): boolean => videoService.find()?.isThere() === true;

/** How a live session is held after a row. Most lists say only that it is live. */
export function liveModeAfter(
  { fields }: Row,
  existing: Meeting | undefined,
  { isPrivate }: Pick<ImportContext, "isPrivate">,
): Fields {
  const said = toString(fields["meetingZEMLOMode"]).trim();
  if (said) {
    const meetingZEMLOMode = MODES.get(said.toLowerCase());
    if (meetingZEMLOMode) return { meetingZEMLOMode };
    throw new ImporterError("No Live Mode", `A live session is a ${LIVE_MODES}, and no "${said}"`);
  }
  const isWebinar = !isPrivate && fields["enabledForZEMLO"] === true && !existing?.meetingZEMLOMode;
  return isWebinar ? { meetingZEMLOMode: MEETINGS_ZEMLO_MODE.WEBINAR } : {};
}

export const NO_VIDEO =
  "It was to be live, and has come as a session in a room: this installation has no video service. Once the settings name one, the next import makes it live";

const NOT_RECORDED =
  'It is live, and will not be recorded: that takes true in a column "Auto record", and "Publish recording" to show it afterwards';
const NOT_PUBLISHED =
  'It is recorded, and nobody will see that: it takes true in a column "Publish recording"';

/** What nobody has said of a session that is live from now on. What was not recorded is lost. */
export function hintsAtRecording({ fields, emptied }: Row, existing: Meeting | undefined): readonly string[] {
  const isUnsaid = (field: "enabledForAutoRecord" | "publishRecording"): boolean =>
    fields[field] === undefined && !emptied.includes(field) && !existing?.[field];
  if (isUnsaid("enabledForAutoRecord")) return [NOT_RECORDED];
  return fields["enabledForAutoRecord"] === true && isUnsaid("publishRecording") ? [NOT_PUBLISHED] : [];
}
