/*
 * Draws small views to static markup and checks the texts that come out, both with a provider
 * around them and without. The second test also watches Intl.NumberFormat.supportedLocalesOf, so
 * the order of its steps matters: what must leave that method alone is drawn first, then comes the
 * check, and patterns with content and grouped numbers follow it.
 */
import { FormattedMessage, FormattedNumber, IntlProvider, useIntl } from "korvessa-vendor/react-intl";
import type { ReactNode } from "react";
import { renderToStaticMarkup } from "react-dom/server";
import { expect, test, vi } from "vitest";

const Greeting = () => <>{useIntl().formatMessage({ id: "hello", defaultMessage: "Hello" })}</>;

test("views write texts and numbers as the provider says, and none without one", () => {
  // For a count of 2 English takes the "other" branch, and # becomes the number: "2 seats".
  const seats = { id: "seats", defaultMessage: "{count, plural, one {# seat} other {# seats}}" };
  const page = (
    <IntlProvider locale="en" messages={{ hello: "Welcome" }} onError={() => {}}>
      <Greeting />, <FormattedMessage {...seats} values={{ count: 2 }} />, <FormattedNumber value={1234.5} />
    </IntlProvider>
  );
  // "hello" stands in the messages, so "Welcome" wins over the default "Hello"; "seats" does not,
  // so its default pattern is used.
  expect(renderToStaticMarkup(page)).toBe("Welcome, 2 seats, 1,234.5");
  expect(() => renderToStaticMarkup(<Greeting />)).toThrow("outside of the IntlProvider");
});

test("the browser's languages are only asked for by patterns and large numbers", () => {
  // The spy only records calls; the real method still answers them.
  const asked = vi.spyOn(Intl.NumberFormat, "supportedLocalesOf");
  const Count = ({ count }: Readonly<{ count: number }>) => <>{useIntl().formatNumber(count)}</>;
  const draw = (content: ReactNode, locale = "en", onError = () => {}) =>
    renderToStaticMarkup(
      <IntlProvider locale={locale} onError={onError}>
        {content}
      </IntlProvider>,
    );
  // -999 has no thousands to group, so its English text is just its digits.
  expect(draw([<Greeting key="text" />, <Count key="number" count={-999} />])).toBe("Hello-999");
  expect(draw(<FormattedMessage id="hello" defaultMessage="Hello" />)).toBe("Hello");
  const withSeats = (defaultMessage: string) => (
    <FormattedMessage
      id="seats"
      defaultMessage={defaultMessage}
      values={{ seats: (text) => <b key="seats">{text.length > 0 ? text : 7}</b> }}
    />
  );
  // With nothing between the tags the function gets an empty text and draws 7 instead.
  expect(draw(withSeats("Only <seats></seats> left"))).toBe("Only <b>7</b> left");
  expect(asked).not.toHaveBeenCalled();
  expect(draw(withSeats("Only <seats>few</seats> left"))).toBe("Only <b>few</b> left");
  // A doubled apostrophe in a pattern means a single one, which React then escapes in the markup.
  expect(draw(<FormattedMessage id="quoted" defaultMessage="It''s {n}" values={{ n: 7 }} />)).toBe(
    "It&#x27;s 7",
  );
  expect(draw(<Count count={1000} />)).toBe("1,000");
  // No German messages are given, so the default text appears and the gap is reported to onError.
  const missing = vi.fn();
  expect(draw(<Greeting />, "de", missing)).toBe("Hello");
  expect(missing).toHaveBeenCalled();
});
