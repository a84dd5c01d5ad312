export { JoinTradeShowButtonWidget } from "korvessa-ui/components/widgets/join-trade-show-button/join-trade-show-button";
