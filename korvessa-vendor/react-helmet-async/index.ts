export { Helmet, HelmetProvider } from "react-helmet-async";
