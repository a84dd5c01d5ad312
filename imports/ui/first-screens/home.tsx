import Layout from "imports/ui/first-screens/layout";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import { LONG_WEEKDAY } from "korvessa-utilities/common/date-time/date-format";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import { uniq } from "korvessa-vendor/lodash";

/** The first page of an event: what it is, when and where. */
function Welcome() {
  const community = useCommunity();
  const formatDate = useDateTimeFormatter({ timeZone: community?.timeZone });
  if (!community) return null;
  const { name, description, location, startsAt, endsAt } = community;
  const days = [startsAt, endsAt].flatMap((date) =>
    date ? [formatDate(date, { showDate: true, dateFormat: LONG_WEEKDAY })] : [],
  );
  return (
    <section className="welcome">
      <h1>{name}</h1>
      <p className="when">{[uniq(days).join(" – "), location].filter(Boolean).join(" · ")}</p>
      {description && <p>{description}</p>}
      <p className="choices">
        <AppLink to={getUrl("MEETINGS")} className="button main">
          See the agenda
        </AppLink>
        <AppLink to={getUrl("ATTENDEES")} className="button">
          Find people
        </AppLink>
      </p>
    </section>
  );
}

const Home = () => (
  <Layout>
    <Welcome />
  </Layout>
);

export default Home;
