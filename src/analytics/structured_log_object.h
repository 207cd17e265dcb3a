#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "analytics/profiler_ids.h"
#include "core/vantor.h"
#include "platform/scenes/object.h"
#include "platform/text/format.h"

namespace Vantor {

class StructuredLogObject;

PELLIX_ENUM(SplunkLogContext, INVALID, GENERAL, MENU, COMBAT);

/// The definition of one kind of KPI record.
struct KpiDefinition {
  using Step = std::function<void(StructuredLogObject&)>;

  std::string Metric = {};
  SplunkLogContext Context = SplunkLogContext::INVALID;
  /// Whether the record is sent only the first few times.
  bool UseReducedLogging = false;
  /// Whether a record that is sent during a battle contains the battle's map.
  bool NamesMap = true;
  // Called when the record is created, when its value is needed, and before it is sent. Each may be
  // empty.
  Step Construct = {};
  Step CalculateValue = {};
  Step FinalizeData = {};
  /// The profiler sends the record when this region ends.
  ProfilerRegionId SentAtEndOf = ProfilerRegionId::Invalid;
  /// Seconds between attempts to resend a value that did not get through; 0 for none.
  int Interval = 0;
};

/// A KPI record: keys and texts, in the order in which the keys were first set. Each kind has one
/// record, which keeps its texts from one send to the next.
class StructuredLogObject final : public Object {
 public:
  using KeyValues = std::vector<std::pair<std::string, std::string>>;

  static constexpr const char* CHANNEL = "Performance";
  /// This prefix and the record's id form the line that stands for the record in the log.
  static constexpr std::string_view LOG_PREFIX = "SplunkLogId:";
  static constexpr int REDUCED_LOGGING_MAX_LOG_COUNTS = 2;

  /// `definition` must outlive this.
  StructuredLogObject(const KpiDefinition* definition, int object_id);

  void AddKeyValueData(std::string_view key, const FormatArgument& value);
  void SetValue(const FormatArgument& value) { AddKeyValueData("Value", value); }
  /// Null until a value is set.
  const std::string* FindValue() const;

  void CalculateValue();
  /// Writes the record's id to the log; `SplunkLogAppender` sends the record in its place.
  void Log() const;
  /// Called by `SplunkLogAppender` before sending; adds the last keys, such as the device's model.
  void FinalizeData();

  const KpiDefinition& GetDefinition() const { return *definition_; }
  const KeyValues& GetKeyValueData() const { return data_; }
  /// The keys that were set while the record had a `BIEventName`.
  const KeyValues& GetKeyValueDataForBI() const { return data_for_bi_; }

  /// Unless it is empty, the record also becomes an event of this name for marketing analytics.
  std::string BIEventName;
  /// How often the record was sent.
  int LogCount = 0;
  /// Whether a new value waits to be sent.
  bool ShouldLog = false;

 private:
  void AddLogDefaults();

  const KpiDefinition* definition_;
  std::string log_id_;
  KeyValues data_;
  KeyValues data_for_bi_;
};

}  // namespace Vantor
