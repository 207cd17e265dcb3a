/*
 * Checks how a device's locale is matched, how texts are added, filled and reported missing, and
 * how the list of languages is built and sorted. The sheets are written to bytes and parsed by
 * `QvyFile`, so the tests cover the path from file to text. Tests that expect warnings create a
 * `TestApplication` first and compare its warnings in order.
 */
#include "content/lang.h"

#include <gtest/gtest.h>

#include "content/qvy_file.h"
#include "content/sheet_writer.h"
#include "platform/ui/text/font.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

TEST(Lang, FindsTheNearestAvailableLocale) {
  const std::vector<std::string> available = {"en-US", "fr-FR", "zh-CN", "zh-TW"};
  struct Case {
    const char* Device;
    const char* Chosen;
    bool IsFound = true;
  };
  for (const Case& c : {
           // This region is not available, so the first "en" locale is chosen.
           Case{"en_GB", "en-US"},
           Case{"fr-FR", "fr-FR"},
           Case{"zh-Hant-HK", "zh-TW"},
           Case{"zh-Hans-CN", "zh-CN"},
           Case{"zh_SG", "zh-CN"},
           Case{"zh_TW", "zh-TW"},
           Case{"zh-HK", "en-US"},
           Case{"ru-RU", "ru-RU", false},
       }) {
    std::string locale = c.Device;
    EXPECT_EQ(Lang::ConvertToAvailableLocale(locale, available), c.IsFound) << c.Device;
    EXPECT_EQ(locale, c.Chosen);
  }
}

TEST(Lang, ReturnsTextsOrAMessageThatSaysWhatIsWrong) {
  TestApplication application;
  Lang lang;
  // The file is a temporary, so the texts below also show that `Lang` keeps the sheets. "Other"
  // has no column "Text", and its "won" adds neither a text nor a warning.
  lang.AddStrings(QvyFile(WriteSheetFile(std::vector<SheetSource>{
      {.Name = "Strings",
       .Columns = {{"Uid"}, {"Text"}},
       .Rows = {{"won", "{0} wins"}, {"odd", "{1}"}}},
      {.Name = "Other", .Columns = {{"Uid"}, {"Note"}}, .Rows = {{"won", "?"}}}})));
  // Differs from the loaded text, so it warns and is not used; the next line repeats a loaded text
  // and is silent.
  lang.AddString("won", "{0} loses");
  lang.AddString("odd", "{1}");
  EXPECT_EQ(application.GetWarnings(),
            std::vector<std::string>{
                "String id won must have the same translated values for locale en-US"});
  EXPECT_EQ(lang.Get("won"), "{0} wins");
  EXPECT_EQ(lang.Get("won", "Ann"), "Ann wins");
  // "{1}" asks for a second argument, but only one is given.
  EXPECT_EQ(lang.Get("odd", 1), "LANG: odd bad format");
  EXPECT_EQ(lang.Get("lost"), "LANG: lost missing");
  EXPECT_EQ(lang.InjectNumericCommas(1234567), "1,234,567");
  lang.SetLocale("de_DE");
  EXPECT_EQ(lang.InjectNumericCommas(1234567), "1.234.567");
  EXPECT_FALSE(lang.GetOptional("won"));
  EXPECT_EQ(Font::GetLanguage(), "de-DE");
}

TEST(Lang, StoresATextOnceForAllIdsThatShareIt) {
  Lang lang;
  lang.AddStrings(QvyFile(WriteSheetFile(
      std::vector<SheetSource>{{.Name = "Strings",
                                .Columns = {{"Uid"}, {"Text"}},
                                .Rows = {{"won", "a long text"}, {"lost", "a long text"}}}})));
  // Equal addresses, not just equal characters, show that nothing was copied.
  EXPECT_EQ(lang.GetOptional("won")->data(), lang.GetOptional("lost")->data());
}

TEST(Lang, SortsLanguagesByTheirNames) {
  TestApplication application;
  Lang lang;
  // "French" comes second for "fr-FR" and is ignored.
  lang.InitializeAvailableLocales("en-US|fr-FR|de-DE|fr-FR", "English|français|Deutsch|French");
  EXPECT_EQ(lang.GetAvailableLocales(), (std::vector<std::string>{"de-DE", "en-US", "fr-FR"}));
  EXPECT_EQ(lang.GetDisplayLanguage("fr-FR"), "français");
  // One name for two locales: both then go by their locale.
  lang.InitializeAvailableLocales("en-US|fr-FR", "English");
  EXPECT_EQ(lang.GetDisplayLanguage("en-US"), "en-US");
  // Without locales the two from before remain.
  lang.InitializeAvailableLocales(std::nullopt, "Deutsch");
  EXPECT_EQ(lang.GetAvailableLocales().size(), 2U);
  lang.InitializeAvailableLocales("de-DE", std::nullopt);
  EXPECT_EQ(lang.GetDisplayLanguage("de-DE"), "de-DE");
  EXPECT_EQ(application.GetWarnings(),
            (std::vector<std::string>{"Duplicate locale in locale-language mapping: fr-FR",
                                      "Mismatched locale-language mapping",
                                      "Invalid locale-language mapping",
                                      "Invalid locale-language mapping"}));
}

}  // namespace
}  // namespace Pellix
