/*
 * Turns the rows of `kpi_list.inc` into KPI definitions and finds them by id or by the profiler
 * region whose end sends them. A row begins with a source, which stores the step that calculates
 * the value, can be refined by chained options, and ends in `Complete`, which moves the definition
 * out. The table is built once, on the first lookup. The steps run later, against the profiler,
 * rendering manager and device as they are then.
 */
#include "analytics/kpi_catalogue.h"

#include "analytics/device_profilers.h"
#include "analytics/device_quality_scoring.h"
#include "analytics/vantor_profiler.h"
#include "camera_input/rendering/rendering_manager.h"
#include "device/feature_utils.h"
#include "game/game_service.h"
#include "platform/bundles/bundle_cache.h"
#include "platform/device/system_info.h"
#include "platform/math/numbers.h"
#include "platform/rendering/graphics_device.h"
#include "platform/rendering/quality_settings.h"
#include "platform/rendering/screen.h"
#include "platform/system/memory.h"
#include "player_meta/player_meta_utils.h"

namespace Vantor {

namespace {

/// Defines the words in the rows of `kpi_list.inc`, from which both `KpiId` and the definitions are
/// made, so that no id can lack its definition.
class KpiRow {
 public:
  static std::vector<KpiDefinition> ReadAll() {
    using enum ProfilerRegionId;
    using enum SplunkLogContext;
    using Capture = ProfilerContextId;
    using Marker = ProfilerMarkerId;
    // The rows are expanded inside this member function, so they can use the private sources and
    // the short names declared above. Their order in the list becomes the order of the vector, on
    // which the lookup by id relies.
    return {
#define KPI(name, context, how_often, source) source.Complete(#name, context, how_often),
#include "analytics/kpi_list.inc"
#undef KPI
    };
  }

 private:
  using Record = StructuredLogObject;
  enum HowOften { Always, Twice };

  explicit KpiRow(KpiDefinition::Step calculate) {
    definition_.CalculateValue = std::move(calculate);
  }

  // Steps call this when they run and keep no reference, because the definitions live until the
  // process ends. The game must have a profiler by then.
  static const VantorProfiler& GetProfiler() { return *GameService::Get().Profiler; }

  // Sources of values

  /// The sender sets the value, or there is none.
  static KpiRow Given() { return KpiRow({}); }

  static KpiRow RangeOf(ProfilerRegionId region, const char* form = "{0:n2}") {
    return KpiRow([=](Record& record) {
      // The step keeps only the pointer `form`, so the text must live as long as the definitions,
      // as a string literal does.
      record.SetValue(Format(form, GetProfiler().CalculateRegionRange(region)));
    });
  }

  static KpiRow AtEndOf(ProfilerRegionId region, const char* form = "{0:n2}") {
    // The region serves twice: its length is the value, and its end is the moment to send it,
    // which `FindKpiSentAtEndOf` looks up.
    KpiRow row = RangeOf(region, form);
    row.definition_.SentAtEndOf = region;
    return row;
  }

  /// How long the start-up took, without the time in which it waited for the player.
  static KpiRow ColdBootTime() {
    return KpiRow([](Record& record) {
      using enum ProfilerRegionId;
      float seconds = GetProfiler().CalculateRegionRange(ColdBoot);
      // These are regions; `QualitySettings` is here the enumerator, not the rendering class. A
      // boot of 30 seconds with waits of 4 and 6 seconds is reported as 20.
      for (const auto wait : {EnvironmentSelect, DevAuth, IapDisclosure, QualitySettings}) {
        seconds -= GetProfiler().CalculateRegionRange(wait);
      }
      record.SetValue(Format("{0:n2}", seconds));
    });
  }

  // Takes the latest completed capture of the context. The result is null if there is none, so
  // callers have to test it.
  static const ProfilerAccumulator* FindLastSample(ProfilerContextId context,
                                                   ProfilerAccumulatorId sample) {
    const auto* captures = GetProfiler().FindCompletedCaptureContextsById(context);
    return captures ? captures->Last.FindSample(sample) : nullptr;
  }

  static KpiRow MeanFps(ProfilerContextId context) {
    return KpiRow([=](Record& record) {
      const auto* rate = FindLastSample(context, ProfilerAccumulatorId::Framerate);
      // Without a sample the record's value stays as it was, so a missing measurement is not
      // mistaken for a rate of 0.
      if (rate) record.SetValue(Format("{0:n1}", rate->Mean));
    });
  }

  /// The frame rate's variation from second to second, in percent.
  static KpiRow FpsFlux(ProfilerContextId context) {
    return KpiRow([=](Record& record) {
      const auto* rates = FindLastSample(context, ProfilerAccumulatorId::FrameChoppiness);
      // The coefficient is the standard deviation divided by the mean, so a deviation of 6 at a
      // mean of 60 gives 10 percent. Unlike in `MeanFps`, a missing sample is written as 0.
      record.SetValue(Format("{0:n1}", rates ? rates->CoefficientOfVariation() * 100 : 0));
    });
  }

  // The member pointer selects which statistic of the sample is reported, so one source serves
  // several KPIs. It reads the first completed battle, whereas the frame rate sources read the
  // last capture.
  static KpiRow Bandwidth(float ProfilerAccumulator::*statistic) {
    return KpiRow([=](Record& record) {
      const auto* battles =
          GetProfiler().FindCompletedCaptureContextsById(ProfilerContextId::PveBattle);
      const auto* bytes =
          battles ? battles->First.FindSample(ProfilerAccumulatorId::TransportBandwidth) : nullptr;
      if (bytes) record.SetValue(bytes->*statistic);
    });
  }

  /// A memory record, which also contains the memory in use when it was created.
  static KpiRow OfMemory(KpiDefinition::Step calculate) {
    KpiRow row(std::move(calculate));
    row.definition_.NamesMap = false;
    row.definition_.Construct = [](Record& record) {
      // Measuring is slow, so one reading serves both entries. The percentage relates to the
      // target size, not to the whole memory of the device.
      const float used = MemoryProfiler::GetSystemMemoryMB();
      record.AddKeyValueData("MemoryUsage", used);
      record.AddKeyValueData("MemoryUsagePercentage",
                             MemoryProfiler::GetTargetUsedMemoryPercentage(used));
    };
    return row;
  }

  static KpiRow MemoryAt(ProfilerMarkerId marker) {
    return OfMemory([=](Record& record) {
      const auto* markers = GetProfiler().FindMarkersById(marker);
      if (markers) record.SetValue(markers->Last.Value);
    });
  }

  static KpiRow HeapSize() {
    return OfMemory([](Record& record) { record.SetValue(Memory::GetHeapBytes()); });
  }

  static KpiRow MemoryWarning() {
    return OfMemory([](Record& record) { record.SetValue(true); });
  }

  static KpiRow NetworkMode() {
    return KpiRow([](Record& record) {
      using Names = EnumTable<Reachability>;
      // The record still holds the value of the previous run, which serves as the state to compare
      // with.
      const std::string* before = record.FindValue();
      const Reachability now = SystemInfo::GetReachability();
      // Without an earlier value the network counts as not reachable. A game that starts offline
      // therefore logs nothing until it gets a connection, and after that only changes are logged.
      if (now == (before ? Names::Find(*before) : Reachability::NotReachable)) return;
      record.SetValue(now);
      record.ShouldLog = true;
    });
  }

  /// The battery's level. A rise is ignored, since charging says nothing about the game.
  static KpiRow BatteryLevel() {
    return KpiRow([](Record& record) {
      float before = 100;
      if (const std::string* text = record.FindValue()) Numbers::ParseFloat(*text, before);
      const float now = BatteryProfiler::GetCurrentBatteryPercent();
      // The stored level stays when the battery has risen: after 40, a charge to 60 is ignored,
      // and so is a later 45, until the level is back at 40 or below. An equal level is logged
      // again.
      if (now > before) return;
      record.SetValue(now);
      record.ShouldLog = true;
    });
  }

  static KpiRow CacheSize() {
    return KpiRow([](Record& record) {
      // Converting to double before the division keeps the fraction, so 1572864 bytes become 1.5.
      const double megabytes = static_cast<double>(BundleCache::GetSizeBytes()) / (1024 * 1024);
      record.SetValue(Format("{0:#.##} MB", megabytes));
    });
  }

  static KpiRow DeviceQuality() {
    return KpiRow([](Record& record) {
      // Indexed by the value of `ShadowQuality`, so the names must stay in the order of that enum
      // and cover all its values.
      constexpr const char* kShadows[] = {"Disable", "HardOnly", "All"};
      const auto& quality = Pellix::QualitySettings::Get();
      const Resolution screen = Screen::GetCurrentResolution();
      record.BIEventName = "KPI";
      const auto& rendering = GameService::GetView().RenderingManager;
      // The renderer's entries are left out while there is no rendering manager; the others are
      // still added.
      if (rendering) {
        record.AddKeyValueData("ColorCorrection", rendering->GetQuality().ColorCorrectionEnabled);
        record.AddKeyValueData("DeviceLOD", rendering->GetQuality().DeviceLodId);
        record.AddKeyValueData("VFXQuality", rendering->GetVFXQualityManager().QualityLevel);
      }
      record.AddKeyValueData("TextureQuality", quality.MasterTextureLimit);
      record.AddKeyValueData("ScreenResolution", Format("{0} x {1} @ {2}Hz", screen.Width,
                                                        screen.Height, screen.RefreshRate));
      record.AddKeyValueData("ShaderLevel", GraphicsDevice::Get().ShaderLevel);
      record.AddKeyValueData("Shadows", kShadows[static_cast<int>(quality.Shadows)]);
      if (rendering) {
        record.AddKeyValueData("BatchDamageablesEnabled",
                               rendering->GetQuality().DamageableBatchingEnabled);
      }
      if (GameService::Get().HomeMenusManager) {
        record.AddKeyValueData("UiResident", FeatureUtils::CanCacheUI());
      }
      // The three scores appear together or not at all, because `Get` returns none as soon as one
      // of its conditions fails.
      if (const auto scores = rendering ? DeviceQualityScores::Get() : std::nullopt) {
        record.AddKeyValueData("DqsFps", scores->Fps);
        record.AddKeyValueData("DqsMem", scores->Memory);
        record.AddKeyValueData("DqsCombined", scores->Combined);
      }
      record.AddKeyValueData("GLESVersion", GraphicsDevice::Get().Version);
    });
  }

  // Optional parts of a row

  KpiRow& As(const char* metric) {
    metric_ = metric;
    return *this;
  }

  /// Adds whether the first tutorials are completed, since the game starts differently until then.
  KpiRow& WithFue() {
    // The flag is read when the record is finalized, not when the table is built, so it reflects
    // tutorials completed in between.
    definition_.FinalizeData = [](Record& record) {
      record.AddKeyValueData("FueCompleted", PlayerMetaUtils::HasCompletedFue() ? 1 : 0);
    };
    return *this;
  }

  KpiRow& OfferedEvery(int seconds) {
    definition_.Interval = seconds;
    return *this;
  }

  KpiDefinition Complete(std::string_view name, SplunkLogContext context, HowOften how_often) {
    // Without a name from `As`, the metric is the row's name up to the last `LogObject`:
    // `SampleLogObject` becomes `Sample`. A name without that ending is used whole, since `substr`
    // then runs to its end.
    definition_.Metric = metric_ ? metric_ : name.substr(0, name.rfind("LogObject"));
    definition_.Context = context;
    definition_.UseReducedLogging = how_often == Twice;
    // Moving empties the row, so this must be the last call on it.
    return std::move(definition_);
  }

  KpiDefinition definition_;
  const char* metric_ = nullptr;
};

const std::vector<KpiDefinition>& GetKpiDefinitions() {
  // Built during the first call and never changed, so references to its elements stay valid.
  static const std::vector<KpiDefinition> kAll = KpiRow::ReadAll();
  return kAll;
}

}  // namespace

const KpiDefinition& GetKpiDefinition(KpiId id) {
  // The id is used as an index. This works because the enum and the table are made from the same
  // list in the same order, so neither may get entries of its own.
  return GetKpiDefinitions()[static_cast<size_t>(id)];
}

std::optional<KpiId> FindKpiSentAtEndOf(ProfilerRegionId region) {
  const std::vector<KpiDefinition>& all = GetKpiDefinitions();
  const auto found = std::ranges::find(all, region, &KpiDefinition::SentAtEndOf);
  // `Invalid` is no real region, so it yields none even if the search stopped at a row that has
  // it. If several rows name the same region, the first one wins.
  if (found == all.end() || region == ProfilerRegionId::Invalid) return std::nullopt;
  // The distance from the start is the id again, the reverse of `GetKpiDefinition`.
  return static_cast<KpiId>(found - all.begin());
}

}  // namespace Vantor
