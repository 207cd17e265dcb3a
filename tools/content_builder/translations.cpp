#include "translations.h"

#include <array>

#include "content/schema/characters_sheets.h"
#include "content/schema/missions_sheets.h"
#include "platform/format.h"

namespace Vantor {

namespace {

/// What the program has to put in: "{0}" and the like.
std::set<std::string_view> GetArguments(std::string_view text) {
  std::set<std::string_view> arguments;
  for (size_t begin = text.find('{'); begin != text.npos; begin = text.find('{', begin + 1)) {
    arguments.insert(text.substr(begin, text.find_first_of(":}", begin) - begin));
  }
  return arguments;
}

}  // namespace

void CheckTranslations(const std::vector<Translation>& translations, Problems& problems) {
  std::map<std::string, const Translation*> first_by_id;
  for (const Translation& translation : translations) {
    for (const std::string& id : translation.Strings.GetUids(StringsSheetId::Strings)) {
      first_by_id.try_emplace(id, &translation);
    }
  }
  for (const auto& [id, first] : first_by_id) {
    const auto original = first->Strings.Get<std::string>(id, StringsColumnId::Text);
    for (const Translation& translation : translations) {
      const auto text = translation.Strings.Get<std::string>(id, StringsColumnId::Text);
      if (text.empty()) {
        problems.Add(first->Strings.GetPlace(id, StringsSheetId::Strings),
                     Pellix::Format("{0} lacks the text {1}", translation.Locale, id));
      } else if (GetArguments(text) != GetArguments(original)) {
        problems.Add(translation.Strings.GetPlace(id, StringsSheetId::Strings),
                     Pellix::Format("{0} takes other arguments than in {1}", id, first->Locale));
      }
    }
  }
}

void AddNamedTexts(const SheetBuilder& patch, References& references) {
  const auto add = [&](SheetId sheet, const std::string& row, const std::string& text) {
    references.Add({patch.GetPlace(row, sheet), row}, std::array{std::string_view("Strings")},
                   text);
  };
  for (const std::string& uid : patch.GetUids(SheetId::InventoryItems)) {
    add(SheetId::InventoryItems, uid, uid);
  }
  for (const std::string& uid : patch.GetUids(SheetId::Squads)) {
    for (const char* prefix : {"name_", "description_"}) add(SheetId::Squads, uid, prefix + uid);
  }
  for (const std::string& uid : patch.GetUids(SheetId::Characters)) {
    if (!patch.Get<bool>(uid, CharactersColumnId::IsCollectible)) continue;
    for (const char* prefix : {"name_", "description_", "lore_", "appearance_"}) {
      add(SheetId::Characters, uid, prefix + uid);
    }
  }
  for (const std::string& uid : patch.GetUids(SheetId::PvPMaps)) {
    add(SheetId::PvPMaps, uid, "name_" + patch.Get<std::string>(uid, PvPMapsColumnId::MapName));
  }
}

}  // namespace Vantor
