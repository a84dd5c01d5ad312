import { A2ZIntegrationSchema } from "korvessa-schema/models/communities/integrations/a2z";
import { AiEvolutionIntegrationSchema } from "korvessa-schema/models/communities/integrations/aievolution";
import { AptifyIntegrationSchema } from "korvessa-schema/models/communities/integrations/aptify";
import { AssociationAnywhereIntegrationSchema } from "korvessa-schema/models/communities/integrations/association-anywhere";
import { AventriIntegrationSchema } from "korvessa-schema/models/communities/integrations/aventri";
import { BizzaboIntegrationSchema } from "korvessa-schema/models/communities/integrations/bizzabo";
import { BREVONDSchema } from "korvessa-schema/models/communities/integrations/brevond";
import { CadmiumPelmoraIntegrationSchema } from "korvessa-schema/models/communities/integrations/cadmium-pelmora";
import { CadmiumQuendalIntegrationSchema } from "korvessa-schema/models/communities/integrations/cadmium-quendal";
import { CadmiumSILVENTIntegrationSchema } from "korvessa-schema/models/communities/integrations/cadmium-silvent";
import { CertainIntegrationSchema } from "korvessa-schema/models/communities/integrations/certain";
import { EloquaIntegrationSchema } from "korvessa-schema/models/communities/integrations/eloqua";
import { EuclidTAMSELIntegrationSchema } from "korvessa-schema/models/communities/integrations/euclid-tamsel";
import { EventbriteIntegrationSchema } from "korvessa-schema/models/communities/integrations/eventbrite";
import { ExperientIntegrationSchema } from "korvessa-schema/models/communities/integrations/experient";
import { FakeDataIntegrationSchema } from "korvessa-schema/models/communities/integrations/fake-data";
import { FreemanFuzionIntegrationSchema } from "korvessa-schema/models/communities/integrations/freeman-fuzion";
import { HubspotIntegrationSchema } from "korvessa-schema/models/communities/integrations/hubspot";
import { ImisIntegrationSchema } from "korvessa-schema/models/communities/integrations/imis";
import { ImpexiumIntegrationSchema } from "korvessa-schema/models/communities/integrations/impexium";
import { JifflenowIntegrationSchema } from "korvessa-schema/models/communities/integrations/jifflenow";
import { MapYourShowIntegrationSchema } from "korvessa-schema/models/communities/integrations/map-your-show";
import { MarketoIntegrationSchema } from "korvessa-schema/models/communities/integrations/marketo";
import { MciIntegrationSchema } from "korvessa-schema/models/communities/integrations/mci";
import { MemberclicksIntegrationSchema } from "korvessa-schema/models/communities/integrations/memberclicks";
import { MembersuiteIntegrationSchema } from "korvessa-schema/models/communities/integrations/membersuite";
import { MicrosoftIntegrationSchema } from "korvessa-schema/models/communities/integrations/microsoft";
import { NeonCRMSchema } from "korvessa-schema/models/communities/integrations/neon-crm";
import { NetforumIntegrationSchema } from "korvessa-schema/models/communities/integrations/netforum";
import { NetforumProIntegrationSchema } from "korvessa-schema/models/communities/integrations/netforum-pro";
import { NimbleAMSIntegrationSchema } from "korvessa-schema/models/communities/integrations/nimble-ams";
import { NoviIntegrationSchema } from "korvessa-schema/models/communities/integrations/novi";
import { On24IntegrationSchema } from "korvessa-schema/models/communities/integrations/on24";
import { OpenWaterIntegrationSchema } from "korvessa-schema/models/communities/integrations/open-water";
import { PersonifyIntegrationSchema } from "korvessa-schema/models/communities/integrations/personify";
import { ProtechIntegrationSchema } from "korvessa-schema/models/communities/integrations/protech";
import salesforceIntegrationSchema from "korvessa-schema/models/communities/integrations/salesforce";
import { ScholarOneIntegrationSchema } from "korvessa-schema/models/communities/integrations/scholar-one";
import { SociousIntegrationSchema } from "korvessa-schema/models/communities/integrations/socious";
import { SplashThatIntegrationSchema } from "korvessa-schema/models/communities/integrations/splashthat";
import { StreampointIntegrationSchema } from "korvessa-schema/models/communities/integrations/streampoint";
import { TrippusIntegrationSchema } from "korvessa-schema/models/communities/integrations/trippus";
import { UniverseIntegrationSchema } from "korvessa-schema/models/communities/integrations/universe";
import { YourmembershipIntegrationSchema } from "korvessa-schema/models/communities/integrations/yourmembership";
import type { Schema } from "korvessa-platform/schema/schema";
import type { IntegrationField } from "korvessa-utilities/constants/data-feeds";

/** The settings of all outside systems, by the field in which a community keeps them. */
export const integrationSchemas = {
  a2zIntegration: A2ZIntegrationSchema,
  aiEvolutionIntegration: AiEvolutionIntegrationSchema,
  aptifyIntegration: AptifyIntegrationSchema,
  associationAnywhereIntegration: AssociationAnywhereIntegrationSchema,
  aventriIntegration: AventriIntegrationSchema,
  bizzaboIntegration: BizzaboIntegrationSchema,
  brevondIntegration: BREVONDSchema,
  cadmiumPelmoraIntegration: CadmiumPelmoraIntegrationSchema,
  cadmiumQuendalIntegration: CadmiumQuendalIntegrationSchema,
  cadmiumSilventIntegration: CadmiumSILVENTIntegrationSchema,
  certainIntegration: CertainIntegrationSchema,
  eloquaIntegration: EloquaIntegrationSchema,
  euclidTamselIntegration: EuclidTAMSELIntegrationSchema,
  eventbriteIntegration: EventbriteIntegrationSchema,
  experientIntegration: ExperientIntegrationSchema,
  fakeDataIntegration: FakeDataIntegrationSchema,
  freemanFuzionIntegration: FreemanFuzionIntegrationSchema,
  hubspotIntegration: HubspotIntegrationSchema,
  imisIntegration: ImisIntegrationSchema,
  impexiumIntegration: ImpexiumIntegrationSchema,
  jifflenowIntegration: JifflenowIntegrationSchema,
  mapYourShowIntegration: MapYourShowIntegrationSchema,
  marketoBolvaneIntegration: MarketoIntegrationSchema,
  marketoFennarokIntegration: MarketoIntegrationSchema,
  mciIntegration: MciIntegrationSchema,
  memberclicksIntegration: MemberclicksIntegrationSchema,
  membersuiteIntegration: MembersuiteIntegrationSchema,
  microsoftIntegration: MicrosoftIntegrationSchema,
  neonCrmIntegration: NeonCRMSchema,
  netforumIntegration: NetforumIntegrationSchema,
  netforumProIntegration: NetforumProIntegrationSchema,
  nimbleAmsIntegration: NimbleAMSIntegrationSchema,
  noviIntegration: NoviIntegrationSchema,
  on24Integration: On24IntegrationSchema,
  openWaterIntegration: OpenWaterIntegrationSchema,
  personifyIntegration: PersonifyIntegrationSchema,
  protechIntegration: ProtechIntegrationSchema,
  salesforceIntegration: salesforceIntegrationSchema,
  scholarOneIntegration: ScholarOneIntegrationSchema,
  sociousIntegration: SociousIntegrationSchema,
  splashThatIntegration: SplashThatIntegrationSchema,
  streampointIntegration: StreampointIntegrationSchema,
  trippusIntegration: TrippusIntegrationSchema,
  universeIntegration: UniverseIntegrationSchema,
  yourmembershipIntegration: YourmembershipIntegrationSchema,
} as const satisfies Readonly<Record<IntegrationField, Schema<object>>>;
