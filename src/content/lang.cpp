/*
 * Keeps the texts of one locale by id and answers with views of them, not copies. `SetLocale`
 * comes first, since it drops all that was loaded; `AddStrings`, `AddString` and
 * `InitializeAvailableLocales` then fill the object again. Both ways of adding end in
 * `AddLastingString`, which relies on `sheets_` or `own_texts_` to hold the characters. The list
 * of languages is separate: it is filled from parallel lists and looked up by exact locale.
 */
#include "content/lang.h"

#include <algorithm>

#include "content/qvy_file.h"
#include "content/sheet.h"
#include "core/logging/debug.h"
#include "core/utils/string_utils.h"
#include "platform/text/culture.h"
#include "platform/text/text.h"
#include "platform/ui/text/font.h"

namespace Pellix {

void Lang::SetLocale(std::string_view locale) {
  locale_ = FormatLocale(locale);
  Font::SetLanguage(locale_);
  // The views go before the sheets and strings that they point into. Those handed out by
  // `GetOptional` end here, too.
  strings_.clear();
  sheets_.clear();
  own_texts_.clear();
  display_languages_.clear();
}

std::string Lang::FormatLocale(std::string_view locale) {
  std::string formatted(locale);
  std::ranges::replace(formatted, '_', '-');
  return formatted;
}

std::string_view Lang::ExtractLanguageFromLocale(std::string_view locale) {
  return locale.substr(0, locale.find('-'));
}

std::string_view Lang::ExtractCountryFromLocale(std::string_view locale) {
  const size_t delimiter = locale.find('-');
  return delimiter == std::string_view::npos ? locale : locale.substr(delimiter + 1);
}

/// Chinese locales are mapped by script, since devices name many more regions than there are
/// translations.
static void ChooseScript(std::string& locale) {
  // `country` is all after the first "-": "zh-Hans-CN" gives "Hans-CN" and is recognised by its
  // script, while "zh-SG" needs the comparison of the region. A bare "zh" ends at the default.
  if (Lang::ExtractLanguageFromLocale(locale) != "zh") return;
  const std::string_view country = Lang::ExtractCountryFromLocale(locale);
  const auto contains = [&](std::string_view part) { return locale.find(part) != locale.npos; };
  if (country == "CN" || country == "SG" || contains("Hans")) {
    locale = "zh-CN";
  } else if (contains("Hant") || contains("TW")) {
    locale = "zh-TW";
  } else {
    locale = Lang::DEFAULT_LOCALE;
  }
}

// Also changes `locale` when it returns false: "ru_RU" comes back as "ru-RU". With "en-US" and
// "fr-FR" available, "en_GB" has no exact match, and the search by language finds "en-US".
bool Lang::ConvertToAvailableLocale(std::string& locale, std::span<const std::string> available) {
  locale = FormatLocale(locale);
  ChooseScript(locale);
  if (std::ranges::find(available, locale) != available.end()) return true;
  const auto same_language =
      std::ranges::find(available, ExtractLanguageFromLocale(locale), &ExtractLanguageFromLocale);
  if (same_language == available.end()) return false;
  locale = *same_language;
  return true;
}

void Lang::AddStrings(const QvyFile& file) {
  for (const auto& sheet : file.GetAllSheets()) {
    const int column = sheet->FindColumn("Text");
    if (column < 0) continue;
    // Holding the sheet keeps its texts alive after `file` is gone.
    sheets_.push_back(sheet);
    for (int row = 0; row < sheet->GetRowCount(); row++) {
      const std::optional<std::string_view> id = sheet->GetUid(row);
      const std::optional<std::string_view> text = sheet->GetString(row, column);
      if (id && text) AddLastingString(*id, *text);
    }
  }
}

void Lang::AddString(std::string_view id, std::string_view text) {
  // A deque doesn't move its strings when it grows, so earlier views stay valid. The text is
  // stored even if the id turns out to be taken.
  AddLastingString(id, own_texts_.emplace_back(text));
}

void Lang::AddLastingString(std::string_view id, std::string_view text) {
  const auto [place, is_new] = strings_.try_emplace(std::string(id), text);
  // Adding the same text again is silent; only a different one is reported.
  if (is_new || place->second == text) return;
  Debug::LogWarningFormat("String id {0} must have the same translated values for locale {1}", id,
                          locale_);
}

std::optional<std::string_view> Lang::GetOptional(std::string_view id) const {
  const auto found = strings_.find(id);
  return found == strings_.end() ? std::nullopt : std::optional(found->second);
}

void Lang::InitializeAvailableLocales(std::span<const std::string> locales,
                                      std::span<const std::string> display_languages) {
  display_languages_.clear();
  if (locales.size() != display_languages.size()) {
    Debug::LogWarning("Mismatched locale-language mapping");
    display_languages = locales;
  }
  // Looks each locale up in the list built so far, so the first of two equal locales keeps its
  // name.
  for (size_t i = 0; i < locales.size(); i++) {
    if (GetDisplayLanguage(locales[i])) {
      Debug::LogWarning("Duplicate locale in locale-language mapping: " + locales[i]);
    } else {
      display_languages_.emplace_back(locales[i], display_languages[i]);
    }
  }
}

void Lang::InitializeAvailableLocales(std::optional<std::string_view> locales,
                                      std::optional<std::string_view> display_languages) {
  if (!locales || !display_languages) Debug::LogWarning("Invalid locale-language mapping");
  if (!locales) return;
  // Without names the locales stand in for them, which gives lists of equal length and so no
  // second warning.
  InitializeAvailableLocales(StringUtils::StringToList(*locales, "|"),
                             StringUtils::StringToList(display_languages.value_or(*locales), "|"));
}

std::vector<std::string> Lang::GetAvailableLocales() const {
  auto sorted = display_languages_;
  std::ranges::stable_sort(sorted, [](const auto& a, const auto& b) {
    // Lower case keeps capitals from deciding the order; names that compare equal stay in the
    // order given.
    return Text::Compare(Text::ToLower(a.second), Text::ToLower(b.second)) < 0;
  });
  std::vector<std::string> locales;
  for (auto& [locale, name] : sorted) locales.push_back(std::move(locale));
  return locales;
}

std::optional<std::string_view> Lang::GetDisplayLanguage(std::string_view locale) const {
  const auto found =
      std::ranges::find(display_languages_, locale, &std::pair<std::string, std::string>::first);
  if (found == display_languages_.end()) return std::nullopt;
  return found->second;
}

std::string Lang::InjectNumericCommas(int64_t value) const {
  return Culture::Find(locale_).FormatGrouped(value);
}
std::string_view Lang::GetPercentSymbol() const { return Culture::Find(locale_).GetPercentSign(); }
std::string Lang::ToUpper(std::string_view text) const { return Text::ToUpper(text); }
std::string Lang::ToLower(std::string_view text) const { return Text::ToLower(text); }

}  // namespace Pellix
