export { BannerAdWidget } from "korvessa-ui/components/widgets/banner-ad/banner-ad";
