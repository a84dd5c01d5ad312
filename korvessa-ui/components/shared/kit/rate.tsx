import { Rate as Stars, type RateProps } from "korvessa-vendor/antd";
import { cloneElement, isValidElement, type ReactNode } from "korvessa-vendor/react";

type StarProps = Readonly<{ role?: string; children?: ReactNode }>;

type ChoiceProps = Readonly<{ "aria-label"?: string; "aria-checked"?: boolean }>;

/** Gives each star its number, and says of one alone that it is chosen: those who hear the page would else not know. */
const withNumber: RateProps["characterRender"] = (star, { index = 0, value = 0 }) => {
  if (!isValidElement<StarProps>(star)) return star;
  const { children } = star.props;
  if (!isValidElement<ChoiceProps>(children)) return star;
  const number = index + 1;
  const choice = { "aria-label": String(number), "aria-checked": Math.ceil(value) === number };
  return cloneElement(star, { role: "none" }, cloneElement(children, choice));
};

/** The kit hands it on, without saying so in its types. */
const GROUP = { role: "radiogroup" };

/** The kit's stars. */
const Rate = (props: RateProps) => <Stars {...GROUP} characterRender={withNumber} {...props} />;

export default Rate;
