// Names of query parameters in links into the application.
export const AUTH_TOKEN_QUERY_PARAM_NAME = "authToken";
export const RESET_PASSWORD_TOKEN_QUERY_PARAM_NAME = "resetPasswordToken";
export const JWT_QUERY_PARAM_NAME = "jwt";
