/** What a new widget says until somebody writes something better. */
export const widgets = {
  BannerAd: { defaultText: "Banner ad" },
  Button: { defaultText: "Button" },
  Feature: { defaultText: "Feature" },
  GenericList: { defaultText: "List" },
  Hero: { defaultText: "Heading goes here", defaultButtonText: "Learn more" },
  Text: { defaultText: "Add your text here" },
  TextHeading: { defaultText: "Heading" },
};
