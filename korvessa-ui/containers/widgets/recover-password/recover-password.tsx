/*
 * Shows one of two forms in the same view: asking for a reset link, or setting a new password when
 * the address carries a token. withPlace reads the token and the route of the login page from the
 * router and the collections, and the last component chooses by the token alone. Each form brings
 * its own validation schema.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { ResetPassword } from "korvessa-schema/components/accounts/change-password";
import forgotPasswordSchema from "korvessa-schema/components/accounts/forgot-password";
import RecoverPasswordWidget from "korvessa-ui/components/widgets/recover-password/recover-password";
import type { PasswordValues } from "korvessa-ui/components/widgets/recover-password/recover-password";
import { returnToAware } from "korvessa-ui/composers/return-to-aware/return-to-aware";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { withReduxForm } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import { widget } from "korvessa-ui/containers/widgets/widget";
import type { Community } from "korvessa-ui/contexts/community";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { RESET_PASSWORD_TOKEN_QUERY_PARAM_NAME } from "korvessa-utilities/constants/auth";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import { buildSchemaValidator } from "korvessa-utilities/ui/forms/form";
import type { ComponentProps } from "korvessa-vendor/react";

/**
 * Both forms use this one name, and so the same place in the form state. Only one of them is drawn
 * at a time.
 */
const form = { form: "forgotPasswordForm", disableWarnUnsavedForm: true };

type Place = Readonly<{ token?: string | undefined; loginPageRoute?: string | undefined }>;

/**
 * The root path for returning is the login page's route, read from props, so withPlace has to have
 * run further out.
 */
const ForNewPassword = compose(
  returnToAware({ rootPath: ({ loginPageRoute }: Place) => loginPageRoute }),
  withReduxForm<PasswordValues>({ ...form, validate: buildSchemaValidator(ResetPassword) }),
)(RecoverPasswordWidget);

/**
 * Needs no way back, as it is only the request for a mail.
 */
const ForLink = withReduxForm<PasswordValues>({
  ...form,
  validate: buildSchemaValidator(forgotPasswordSchema),
})(RecoverPasswordWidget);

/** The address of the community's page for signing in. */
function findLoginRoute(communityId: string): string | undefined {
  const { PAGES, PAGE_ROUTES } = COLLECTIONS_NAMES;
  // Goes from the community's login page to the route that points at it. If either record is
  // missing the result is undefined.
  const page = getCollection(PAGES).findOne({ communityId, systemPageType: TYPES.LOGIN });
  return page && getCollection(PAGE_ROUTES).findOne({ communityId, pageId: page._id })?.route;
}

const withPlace = adds(
  "withPlace",
  ({ appRouter, community: { _id } }: Readonly<{ appRouter: AppRouter; community: Community }>): Place => {
    // The token may stand under either of two query names.
    const { token, [RESET_PASSWORD_TOKEN_QUERY_PARAM_NAME]: mailed } = appRouter.getQueryParams();
    // The plain name wins when both are given: with token=a and b under the other name, a is used.
    // Anything but a non-empty string then counts as no token, which leads to the form for asking.
    const given = token ?? mailed;
    return {
      token: typeof given === "string" && given ? given : undefined,
      loginPageRoute: useTracker(() => findLoginRoute(_id), [_id]),
    };
  },
);

type Props = ComponentProps<typeof ForLink> & ComponentProps<typeof ForNewPassword>;

/**
 * withPlace reads appRouter and the community, so the steps that supply them have to come before
 * it.
 */
export default compose(
  widget("RecoverPassword"),
  withAppRouter(),
  withPlace,
)((props: Props) => (props.token ? <ForNewPassword {...props} /> : <ForLink {...props} />));
