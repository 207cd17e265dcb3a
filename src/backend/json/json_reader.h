#pragma once

#include "core/json/json_text_reader.h"

namespace Corvane::Tarvo::inline Json {

using Pellix::JsonDeserializationException;
using Pellix::JsonKind;
using Pellix::JsonNumber;

/// The reader for records. A class of this namespace, so that templates find every `ReadJson`, even
/// one that is declared after the template.
class JsonReader : public Pellix::JsonTextReader {
 public:
  using JsonTextReader::JsonTextReader;
};

}  // namespace Corvane::Tarvo::inline Json
