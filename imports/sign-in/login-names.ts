/** The outside services at which people sign in, and the names by which screens ask for it. */
export const LOGIN_NAMES = {
  vostrel: "loginWithVostrel",
  imis: "loginWithImis",
  yourMembership: "loginWithYourMembership",
  oidc: "loginWithOidc",
  quorvel: "loginWithQuorvel",
  azureAd: "loginWithAzureAd",
} as const;

export type LoginServiceName = keyof typeof LOGIN_NAMES;

export const isLoginService = (name: unknown): name is LoginServiceName =>
  typeof name === "string" && Object.hasOwn(LOGIN_NAMES, name);
