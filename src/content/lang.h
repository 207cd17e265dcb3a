#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/collections/text_map.h"
#include "platform/text/format.h"

namespace Pellix {

class QvyFile;
class Sheet;

/// The texts that players read, in the language of the current locale, and the languages that they
/// can choose. Locales are written "en-US".
class Lang {
 public:
  static constexpr const char* DEFAULT_LOCALE = "en-US";

  Lang() = default;
  Lang(const Lang&) = delete;
  Lang& operator=(const Lang&) = delete;

  const std::string& GetLocale() const { return locale_; }
  /// Forgets all texts and languages. Fonts then use the locale's variants of Chinese characters.
  void SetLocale(std::string_view locale);

  /// Replaces "_" by "-".
  static std::string FormatLocale(std::string_view locale);
  /// The part before the first "-", or all.
  static std::string_view ExtractLanguageFromLocale(std::string_view locale);
  /// The part after the first "-", or all.
  static std::string_view ExtractCountryFromLocale(std::string_view locale);
  /// Turns a device's locale into an available one: the same, or the first of the same language.
  /// Chinese is chosen by script; if it is unclear, `DEFAULT_LOCALE`. False if no locale fits.
  static bool ConvertToAvailableLocale(std::string& locale, std::span<const std::string> available);

  /// Takes the column "Text" of every sheet.
  void AddStrings(const QvyFile& file);
  /// An id that already has a text keeps it.
  void AddString(std::string_view id, std::string_view text);

  /// The text of `id`, with its placeholders filled if there are arguments. If the text is missing
  /// or cannot be filled, returns a message that says so.
  template <class... Arguments>
  std::string Get(std::string_view id, const Arguments&... arguments) const {
    const std::optional<std::string_view> text = GetOptional(id);
    if (!text) return Format("LANG: {0} missing", id);
    // Without arguments, braces are part of the text.
    if constexpr (sizeof...(arguments) == 0) return std::string(*text);
    try {
      return Format(*text, arguments...);
    } catch (const FormatError&) {
      return Format("LANG: {0} bad format", id);
    }
  }
  std::optional<std::string_view> GetOptional(std::string_view id) const;

  /// Replaces the languages to choose from. If the lists differ in length, locales are used as the
  /// languages' names.
  void InitializeAvailableLocales(std::span<const std::string> locales,
                                  std::span<const std::string> display_languages);
  /// Takes lists joined with "|". Warns if a list is missing; without `locales` nothing changes.
  void InitializeAvailableLocales(std::optional<std::string_view> locales,
                                  std::optional<std::string_view> display_languages);
  /// Sorted by the names of their languages.
  std::vector<std::string> GetAvailableLocales() const;
  std::optional<std::string_view> GetDisplayLanguage(std::string_view locale) const;

  // Numbers and the percent sign depend on the current locale; upper and lower case don't.
  std::string InjectNumericCommas(int64_t value) const;
  std::string_view GetPercentSymbol() const;
  std::string ToUpper(std::string_view text) const;
  std::string ToLower(std::string_view text) const;

 private:
  /// `text` must live until the next `SetLocale`.
  void AddLastingString(std::string_view id, std::string_view text);

  std::string locale_ = DEFAULT_LOCALE;
  // Refers to the texts in `sheets_` and `own_texts_`: copies could take much memory, since many
  // ids of a file may share one long text.
  TextMap<std::string_view> strings_;
  std::vector<std::shared_ptr<const Sheet>> sheets_;
  std::deque<std::string> own_texts_;
  std::vector<std::pair<std::string, std::string>> display_languages_;  // Locale and name.
};

}  // namespace Pellix
