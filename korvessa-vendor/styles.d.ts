/** A style sheet that the bundler adds to the page. */
declare module "*.css" {}
/** The address under which the build offers a font. */
declare module "*.woff2?url" {
  const address: string;
  export default address;
}
