import { FormattedMessage, FormattedNumber, IntlProvider, useIntl } from "korvessa-vendor/react-intl";
import { renderToStaticMarkup } from "react-dom/server";
import { expect, test } from "vitest";

const Greeting = () => <>{useIntl().formatMessage({ id: "hello", defaultMessage: "Hello" })}</>;

test("views write texts and numbers as the provider says, and none without one", () => {
  const seats = { id: "seats", defaultMessage: "{count, plural, one {# seat} other {# seats}}" };
  const page = (
    <IntlProvider locale="en" messages={{ hello: "Welcome" }} onError={() => {}}>
      <Greeting />, <FormattedMessage {...seats} values={{ count: 2 }} />, <FormattedNumber value={1234.5} />
    </IntlProvider>
  );
  expect(renderToStaticMarkup(page)).toBe("Welcome, 2 seats, 1,234.5");
  expect(() => renderToStaticMarkup(<Greeting />)).toThrow("outside of the IntlProvider");
});
