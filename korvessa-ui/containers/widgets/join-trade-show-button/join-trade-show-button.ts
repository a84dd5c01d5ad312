import { JoinTradeShowButtonWidget } from "korvessa-ui/components/widgets/join-trade-show-button";
import type { MeetingsAdded } from "korvessa-ui/containers/helpers/meetings/by-organization";
import { withTradeShow } from "korvessa-ui/containers/widgets/join-trade-show-button/with-trade-show";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { adds, compose } from "korvessa-ui/util/compose/composer";

/** The way into the booth of the page's organisation. */
export default compose(
  widget("JoinTradeShowButton"),
  withTradeShow,
  adds("withMeeting", ({ meetings: [meeting] = [] }: Partial<MeetingsAdded>) => ({ meeting })),
)(JoinTradeShowButtonWidget);
