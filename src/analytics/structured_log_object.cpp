/*
 * Holds the keys and texts of one KPI record and runs the optional steps of its definition.
 * Logging a record writes just its id; the appender that receives this line calls back to finalize
 * the record and then reads its keys. Setting a key again replaces its text in place, so a record
 * that is sent repeatedly neither grows nor changes its order.
 */
#include "analytics/structured_log_object.h"

#include <algorithm>

#include "core/logging/debug.h"
#include "platform/device/system_info.h"

namespace Vantor {

using KpiEntry = StructuredLogObject::KeyValues::value_type;

static void SetKpiEntry(StructuredLogObject::KeyValues& entries, std::string_view key,
                        const std::string& text) {
  const auto found = std::ranges::find(entries, key, &KpiEntry::first);
  if (found == entries.end()) {
    entries.emplace_back(key, text);
  } else {
    found->second = text;
  }
}

StructuredLogObject::StructuredLogObject(const KpiDefinition* definition, int object_id)
    : definition_(definition), log_id_(Format("{0}{1}", LOG_PREFIX, object_id)) {
  AddKeyValueData("Type", CHANNEL);
  if (!definition->Metric.empty()) AddKeyValueData("Metric", definition->Metric);
  // The event name is still empty before this step, so the two keys above never reach the
  // marketing copy.
  if (definition->Construct) definition->Construct(*this);
  if (definition->Context != SplunkLogContext::INVALID) {
    // Written to the main list directly, so the context stays out of the marketing copy even if
    // the step above set an event name.
    SetKpiEntry(data_, "Context", EnumTable<SplunkLogContext>::GetName(definition->Context));
  }
}

void StructuredLogObject::AddKeyValueData(std::string_view key, const FormatArgument& value) {
  const std::string text = value.ToText("");
  SetKpiEntry(data_, key, text);
  if (!BIEventName.empty()) SetKpiEntry(data_for_bi_, key, text);
}

const std::string* StructuredLogObject::FindValue() const {
  const auto found = std::ranges::find(data_, "Value", &KpiEntry::first);
  return found == data_.end() ? nullptr : &found->second;
}

void StructuredLogObject::CalculateValue() {
  if (definition_->CalculateValue) definition_->CalculateValue(*this);
}

void StructuredLogObject::Log() const { Debug::LogInfo(log_id_); }

void StructuredLogObject::FinalizeData() {
  // Cleared before the definition's step, so that a step which sets it again keeps the record
  // waiting.
  ShouldLog = false;
  if (definition_->FinalizeData) definition_->FinalizeData(*this);
  AddLogDefaults();
}

void StructuredLogObject::AddLogDefaults() {
  AddKeyValueData("DeviceModel", SystemInfo::GetDeviceModel());
  AddKeyValueData("OperatingSystem", SystemInfo::GetOperatingSystem());
  AddKeyValueData("SystemMemorySize", SystemInfo::GetSystemMemoryMb());
}

}  // namespace Vantor
