import {
  aiEvolutionSettings,
  getModifiedOnAfterDate,
  getParentSessions,
  getPresentations,
} from "korvessa-importer/server/adapters/ai-evolution/api-wrappers/api-utilities";
import { type Session, sessionColumns } from "korvessa-importer/server/adapters/ai-evolution/columns";
import { dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import type { Fields } from "korvessa-platform/ejson";
import { serviceAddress } from "korvessa-utilities/constants/service-address";
import { hostNameOf } from "korvessa-utilities/lib/host-name";
import { omit } from "korvessa-vendor/lodash";

const LIVE = "Live Q&A";

/** Where authors hand in their abstracts. Without the setting no link leads there. */
const isAbstract = (link: string): boolean => {
  const host = hostNameOf(serviceAddress("abstracts", ""));
  return Boolean(host) && hostNameOf(link) === host;
};

/** The first kind whose test a link passes gets it. */
const KINDS: readonly (readonly [column: string, test: (link: string) => boolean])[] = [
  ["abstractURL", isAbstract],
  ["fileURLs", (link) => /\.(?:pdf|PDF)/.test(link)],
  ["videoURLs", (link) => /\.(?:mp4|MP4)/.test(link)],
];

function sortLinks(documents: unknown): Fields {
  const links = typeof documents === "string" ? documents.split(",").map((link) => link.trim()) : [];
  const kinds = links.map((link) => KINDS.find(([, test]) => test(link))?.[0]);
  return Object.fromEntries(
    KINDS.map(([column]) => [column, links.filter((_, index) => kinds[index] === column).join(",")]),
  );
}

/** Questions are answered live; all else is watched as a video. */
function howItIsHeld({ categories }: Session): Fields {
  const isLive = categories
    .map(({ name }) => name)
    .join(",")
    .includes(LIVE);
  return {
    "zemlo mode": isLive ? "Meeting" : null,
    "enabled for zemlo": isLive,
    "enabled for virtual videos": !isLive,
    capacity: isLive ? 300 : null,
  };
}

export const getAiEvolutionAgendaChild = dataFetcher(
  aiEvolutionSettings,
  async ({ settings, community: { timeZone }, afterDate, isTest }) => {
    const modifiedOnAfter = getModifiedOnAfterDate(isTest, afterDate);
    const sessions = await getParentSessions(settings, isTest, { modifiedOnAfter });
    const presentations = getPresentations(sessions).flat();
    const records = presentations.map((presentation) => ({
      ...omit(presentation, "meetingTime", "contacts", "speakers", "categories"),
      ...sessionColumns(presentation, timeZone),
      ...howItIsHeld(presentation),
      ...sortLinks(presentation["documents"]),
    }));
    return fetched(records, presentations);
  },
);
