#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Vantor::TarvoShared::MetadataUtils {

// Which names players may choose. Lengths are in 16-bit units, as on the backend.

/// What an account is called until its player chooses a name.
std::string MakeProvisionalName(int32_t number);
bool IsProvisionalName(std::string_view name);

bool IsAccountNameLengthValid(std::string_view name);
/// Whether all its characters are allowed, and not all are blank.
bool IsAccountNameValid(std::string_view name);
/// Whether all characters are visible and stay within their line. False for invalid UTF-8.
bool IsLegible(std::string_view text);

/// The characters that cannot be seen, as content lists them now: make one for each text, or keep
/// it.
class IllegalSymbols {
 public:
  /// Throws `NumberException` if content does not list them as it should.
  IllegalSymbols();
  bool Has(char32_t symbol) const;

 private:
  struct Range {
    int32_t First;
    int32_t Last;
  };
  std::vector<Range> ranges_;
};

/// For a single one.
inline bool IsIllegalSymbol(char32_t symbol) { return IllegalSymbols().Has(symbol); }

}  // namespace Vantor::TarvoShared::MetadataUtils
