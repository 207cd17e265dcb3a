#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Vantor::TarvoShared::MetadataUtils {

// Which names players may choose. Lengths are in UTF-16 units, as on the backend.

/// The name of an account until its player chooses one.
std::string MakeProvisionalName(int32_t number);
bool IsProvisionalName(std::string_view name);

bool IsAccountNameLengthValid(std::string_view name);
/// Whether all characters of the name are allowed, and not all are blank.
bool IsAccountNameValid(std::string_view name);
/// False for invisible characters, for more than three accents on a letter, and for invalid UTF-8.
bool IsLegible(std::string_view text);

/// The invisible characters that the content lists. Reading the list takes time, so reuse the
/// object for all characters of a text.
class IllegalSymbols {
 public:
  /// Throws `NumberException` if the content's list is malformed.
  IllegalSymbols();
  bool Has(char32_t symbol) const;

 private:
  struct Range {
    int32_t First;
    int32_t Last;
  };
  std::vector<Range> ranges_;
};

/// Only for single characters; for whole texts, reuse an `IllegalSymbols`.
inline bool IsIllegalSymbol(char32_t symbol) { return IllegalSymbols().Has(symbol); }

}  // namespace Vantor::TarvoShared::MetadataUtils
