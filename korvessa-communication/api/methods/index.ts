/** How clients and the server's own code send messages to people. */
export { validateResetToken as validateResetPasswordToken } from "korvessa-api/api/users/methods/validate-reset-token";
export {
  createCampaignFromTemplate,
  sendAdminWelcomeMessage,
  sendCampaignNow,
  sendSystemMessage,
} from "korvessa-communication/api/methods/send-campaigns";
export {
  sendAdminSigninLink,
  sendAppResetPasswordLink,
  sendAppSigninLink,
} from "korvessa-communication/api/methods/send-links";
export { setPlayerId } from "korvessa-communication/api/methods/set-player-id";
