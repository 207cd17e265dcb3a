#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Pellix::inline Platform {

/// How a player's language writes numbers. Only texts that players read follow a culture.
class Culture {
 public:
  /// An unknown name gives "en-US".
  static const Culture& Find(std::string_view locale);
  /// The locale that the player has set for the machine, such as "en_US"; empty if there is none.
  static std::string GetDeviceLocale();

  std::string_view GetName() const { return name_; }
  std::string_view GetGroupSeparator() const { return group_separator_; }
  std::string_view GetDecimalSeparator() const { return group_separator_ == "," ? "." : ","; }
  std::string_view GetPercentSign() const { return "%"; }
  std::string FormatGrouped(int64_t number) const;

 private:
  constexpr Culture(std::string_view name, std::string_view group_separator)
      : name_(name), group_separator_(group_separator) {}

  static const Culture CULTURES[];

  std::string_view name_;
  std::string_view group_separator_;
};

}  // namespace Pellix::inline Platform
