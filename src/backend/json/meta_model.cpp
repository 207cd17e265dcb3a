#include "backend/json/meta_model.h"

#include <algorithm>
#include <cassert>
#include <cstdint>

#include "backend/json/json_reader.h"
#include "backend/json/json_writer.h"

namespace Corvane::Tarvo::inline Json {

void MetaModel::Read(JsonReader& reader, void* record) const {
  const size_t count = properties_.size();
  assert(count <= 64);
  uint64_t seen = 0;
  // Keys mostly come in the order of `properties_`, so the next one is tried first.
  size_t expected = 0;
  reader.BeginObject();
  while (true) {
    size_t index = expected;
    if (expected == count || !reader.TryNextKey(properties_[expected].QuotedKey)) {
      std::string_view key;
      if (!reader.NextKey(key)) return;
      index = IndexOf(key);
    }
    if (index == count) {
      reader.RefuseRepetition();
      reader.SkipValue();
      continue;
    }
    const uint64_t bit = uint64_t{1} << index;
    if (seen & bit) reader.Fail("The key comes twice.");
    seen |= bit;
    expected = index + 1;
    if (reader.TryReadNull()) continue;
    const PropertyMetaModel& property = properties_[index];
    property.Read(reader, static_cast<char*>(record) + property.Offset);
  }
}

void MetaModel::Write(JsonWriter& writer, const void* record) const {
  writer.BeginObject();
  for (const PropertyMetaModel& property : properties_) {
    writer.WriteQuotedKey(property.QuotedKey);
    property.Write(writer, static_cast<const char*>(record) + property.Offset);
  }
  writer.EndObject();
}

bool MetaModel::HasRawData() const {
  return std::any_of(properties_.begin(), properties_.end(), [](const PropertyMetaModel& property) {
    return property.Kind == ObjectType::UntypedDictionary;
  });
}

void* MetaModel::Cast(void* record, const std::type_info& type) const {
  for (const Layer& layer : layers_) {
    if (*layer.Type == type) return static_cast<char*>(record) + layer.Offset;
  }
  return nullptr;
}

size_t MetaModel::IndexOf(std::string_view key) const {
  size_t index = 0;
  while (index < properties_.size() && properties_[index].GetJsonName() != key) index++;
  return index;
}

}  // namespace Corvane::Tarvo::inline Json
