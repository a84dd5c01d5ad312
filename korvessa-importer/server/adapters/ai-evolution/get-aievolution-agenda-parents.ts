import {
  aiEvolutionSettings,
  getModifiedOnAfterDate,
  getParentSessions,
  withLists,
} from "korvessa-importer/server/adapters/ai-evolution/api-wrappers/api-utilities";
import { sessionColumns } from "korvessa-importer/server/adapters/ai-evolution/columns";
import { dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import { omit } from "korvessa-vendor/lodash";

const LEFT_OUT = [
  "meetingTime",
  "contacts",
  "categories",
  "speakers",
  "presentations",
  "roomAssignments",
  "planner",
  "activity",
];

export const getAiEvolutionAgendaParents = dataFetcher(
  aiEvolutionSettings,
  async ({ settings, community: { timeZone }, afterDate, isTest }) => {
    const modifiedOnAfter = getModifiedOnAfterDate(isTest, afterDate);
    const sessions = await getParentSessions(settings, isTest, { modifiedOnAfter });
    const records = sessions.map(withLists).map((session) => ({
      ...omit(session, LEFT_OUT),
      ...sessionColumns(session, timeZone),
      capacity: 500,
      "zemlo mode": "Webinar",
      "enabled for zemlo": true,
    }));
    return fetched(records, sessions);
  },
);
