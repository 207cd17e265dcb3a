#pragma once

namespace Vantor {

/// Ids of the texts that the program itself needs. To add an id, give it a line in
/// `string_id_list.inc` and a text in each language.
struct StringId {
#define TEXT(name) TEXT_AS(name, #name)

#define TEXT_AS(name, id) static constexpr const char* name = id;
#include "content/string_id_list.inc"
#undef TEXT_AS

#define TEXT_AS(name, id) id,
  static constexpr const char* ALL_IDS[] = {
#include "content/string_id_list.inc"
  };
#undef TEXT_AS

#undef TEXT
};

}  // namespace Vantor
