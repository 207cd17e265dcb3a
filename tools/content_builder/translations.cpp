/*
 * Compares the string tables of all languages with each other, and the loaded tables with the
 * embedded ones. Findings are added to `problems` and the loops go on, so one run lists them all.
 */
#include "translations.h"

#include <algorithm>
#include <map>
#include <set>

#include "content/schema/strings_sheets.h"
#include "platform/text/format.h"

namespace Vantor {

namespace {

using Pellix::Format;

constexpr StringsSheetId kSheet = StringsSheetId::Strings;

std::string GetText(const Translation& translation, const std::string& id) {
  return translation.Strings.Get<std::string>(id, LocalizedStringsColumnId::Text);
}

/// The placeholders of a text, such as "{0}" or "{0:F2}", without their width and format.
std::set<std::string_view> GetArguments(std::string_view text) {
  std::set<std::string_view> arguments;
  // Cuts before the width, format or closing brace, so "{0}" and "{0,5:F2}" both become "{0". As a
  // set, the result ignores order and repetition, which translations may change.
  for (size_t begin = text.find('{'); begin != text.npos; begin = text.find('{', begin + 1)) {
    arguments.insert(text.substr(begin, text.find_first_of(",:}", begin) - begin));
  }
  return arguments;
}

/// Null if the language is missing.
const Translation* Find(std::span<const Translation> translations, const std::string& locale) {
  const auto found = std::ranges::find(translations, locale, &Translation::Locale);
  return found == translations.end() ? nullptr : &*found;
}

}  // namespace

void CheckTranslations(std::span<const Translation> translations, Problems& problems) {
  std::map<std::string, const Translation*> first_by_id;
  for (const Translation& translation : translations) {
    for (const std::string& id : translation.Strings.GetUids(kSheet)) {
      // Keeps the first language that has the id, which the others are then compared with. Ids
      // that only a later language has are covered too.
      first_by_id.try_emplace(id, &translation);
    }
  }
  for (const auto& [id, first] : first_by_id) {
    const std::string original = GetText(*first, id);
    for (const Translation& translation : translations) {
      const std::string text = GetText(translation, id);
      if (text.empty()) {
        // Without a URL the game hides the button that would open it.
        if (id.ends_with("_URL")) continue;
        // The lacking language may have no row to point to, so the report names the place in the
        // first language.
        problems.Add(first->Strings.GetPlace(id, kSheet),
                     Format("{0} lacks the text {1}", translation.Locale, id));
      } else if (GetArguments(text) != GetArguments(original)) {
        problems.Add(translation.Strings.GetPlace(id, kSheet),
                     Format("{0} takes other arguments than in {1}", id, first->Locale));
      }
    }
  }
}

void CheckAgainstEmbedded(std::span<const Translation> loaded,
                          std::span<const Translation> embedded, Problems& problems) {
  for (const Translation& translation : embedded) {
    if (!Find(loaded, translation.Locale)) {
      problems.Add(translation.Locale, "the language has embedded_strings but no strings");
    }
  }
  for (const Translation& translation : loaded) {
    const Translation* first = Find(embedded, translation.Locale);
    if (!first) {
      problems.Add(translation.Locale, "the language has strings but no embedded_strings");
      // Without an embedded table there is nothing to compare the ids with.
      continue;
    }
    for (const std::string& id : translation.Strings.GetUids(kSheet)) {
      // An empty embedded text doesn't clash with a loaded one.
      if (GetText(*first, id).empty()) continue;
      problems.Add(translation.Strings.GetPlace(id, kSheet),
                   Format("{0} is an embedded text already, which the game would keep", id));
    }
  }
}

}  // namespace Vantor
