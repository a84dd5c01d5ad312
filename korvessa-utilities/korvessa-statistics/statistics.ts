import { AutoplayTotalStreamed } from "korvessa-utilities/korvessa-statistics/autoplay";
import {
  DocumentTotalViews,
  DocumentUniqueViews,
  DocumentViewDetails,
} from "korvessa-utilities/korvessa-statistics/exhibitor-file-views";
import { Leads } from "korvessa-utilities/korvessa-statistics/exhibitor-leads";
import { LinkClicks } from "korvessa-utilities/korvessa-statistics/exhibitor-links";
import { BoothTotalVisits, BoothUniqueVisits } from "korvessa-utilities/korvessa-statistics/exhibitor-visits";
import {
  ExhibitorPrivateMeetings,
  PrivateMeetingAccepted,
  PrivateMeetingRequested,
} from "korvessa-utilities/korvessa-statistics/meetings";
import {
  ExhibitorChatMessages,
  ExhibitorPrivateMessages,
  PrivateMessagesSent,
  PublicConversations,
} from "korvessa-utilities/korvessa-statistics/messages";
import type { Statistic } from "korvessa-utilities/korvessa-statistics/statistic-factory";
import {
  CumulativeSignInUsersStat,
  SignInUsersStat,
  TotalUsersStat,
} from "korvessa-utilities/korvessa-statistics/users-stats";
import type { StatisticsType } from "korvessa-utilities/constants/statistics";
import { table } from "korvessa-utilities/constants/table";

/** The definition of every figure that can be asked for. */
export const Statistics: Readonly<Record<StatisticsType, Statistic>> = table({
  AUTOPLAY_TOTAL_STREAMED: AutoplayTotalStreamed,
  DOCUMENT_TOTAL_VIEWS: DocumentTotalViews,
  DOCUMENT_VIEWS_DETAILS: DocumentViewDetails,
  DOCUMENT_UNIQUE_VIEWS: DocumentUniqueViews,
  LEADS_REQUEST_INFO_TOTAL: Leads,
  EXHIBITOR_CLICKS: LinkClicks,
  PRIVATE_MEETINGS_REQUESTED: PrivateMeetingRequested,
  PRIVATE_MEETINGS_ACCEPTED: PrivateMeetingAccepted,
  EXHIBITOR_PRIVATE_MEETINGS: ExhibitorPrivateMeetings,
  PUBLIC_CONVERSATIONS: PublicConversations,
  PRIVATE_MESSAGES_SENT: PrivateMessagesSent,
  EXHIBITOR_PRIVATE_MESSAGES: ExhibitorPrivateMessages,
  EXHIBITOR_CHAT_MESSAGES: ExhibitorChatMessages,
  TOTAL_USERS: TotalUsersStat,
  SIGN_IN_USERS: SignInUsersStat,
  CUMULATIVE_SIGN_IN_USERS: CumulativeSignInUsersStat,
  BOOTH_UNIQUE_VISITS_BY_DAY: BoothUniqueVisits,
  BOOTH_TOTAL_VISITS_BY_DAY: BoothTotalVisits,
});
