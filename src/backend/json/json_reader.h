#pragma once

#include "core/json/json_text_reader.h"

namespace Corvane::Tarvo::inline Json {

using Pellix::JsonDeserializationException;
using Pellix::JsonKind;
using Pellix::JsonNumber;

/// The reader for records. As a class of this namespace it lets templates find every `ReadJson`,
/// also those that are declared after them.
class JsonReader : public Pellix::JsonTextReader {
 public:
  using JsonTextReader::JsonTextReader;
};

}  // namespace Corvane::Tarvo::inline Json
