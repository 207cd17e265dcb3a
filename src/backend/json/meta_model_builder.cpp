#include "backend/json/meta_model_builder.h"

#include <algorithm>

namespace Corvane::Tarvo::inline Json {

void MetaModelBuilder::AddProperty(std::string_view key, ObjectType kind, const void* value,
                                   PropertyMetaModel::Reader read,
                                   PropertyMetaModel::Writer write) {
  model_.properties_.push_back(
      {'"' + std::string(key) + "\":", kind, OffsetOf(value), read, write});
}

std::string MetaModelBuilder::KeyList::TakeNext(bool is_as_spelt) {
  rest_.remove_prefix(std::min(rest_.find_first_not_of(' '), rest_.size()));
  size_t length = 0;
  // Ignores commas within `RecordMarks`, such as `Named("cs", checksum)`.
  for (int depth = 0; length < rest_.size(); length++) {
    const char c = rest_[length];
    if (c == '(' || c == '<') depth++;
    if (c == ')' || c == '>') depth--;
    if (c == ',' && depth == 0) break;
  }
  std::string key(rest_.substr(0, length));
  rest_.remove_prefix(std::min(length + 1, rest_.size()));
  keeps_capitals_ |= is_as_spelt;
  if (!keeps_capitals_ && key[0] >= 'A' && key[0] <= 'Z') key[0] += 'a' - 'A';
  return key;
}

}  // namespace Corvane::Tarvo::inline Json
