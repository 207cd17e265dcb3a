/*
 * Checks how text becomes typed settings by three routes: `Set`, stored preferences and launch
 * arguments. The tests that need an instance create a `TestApplication` first and then the
 * `Settings`, so warnings and errors are collected from the start and can be compared afterwards.
 * A bad value is judged by what the setting holds afterwards and by what was logged.
 */
#include "content/configs/settings.h"

#include <gtest/gtest.h>

#include "content/configs/pref_constants.h"
#include "platform/system/preferences.h"
#include "testing/test_application.h"

namespace Vantor {
namespace {

using Pellix::Preferences;

TEST(Settings, AreSetByNameAndWarnOfInvalidValues) {
  const Pellix::TestApplication application;
  Settings settings;
  // An unreadable bool turns the setting off instead of leaving it alone, so the default true
  // becomes false here. "ON" is accepted whatever its case and adds no warning.
  settings.Set("EnableAudio", "yes");
  EXPECT_FALSE(settings.EnableAudio);
  settings.Set("EnableAudio", "ON");
  EXPECT_TRUE(settings.EnableAudio);
  // The text must be a number as a whole: "80a" isn't cut to 80, and the port stays as it was.
  settings.Set("LocalWebPort", "80a");
  EXPECT_EQ(settings.LocalWebPort, 1080);
  EXPECT_EQ(application.GetWarnings(),
            (std::vector<std::string>{"EnableAudio takes true or false, not \"yes\"",
                                      "LocalWebPort takes a whole number, not \"80a\""}));
  settings.Set("RelayFrameSpikeSeconds", " 0.5");
  EXPECT_EQ(settings.RelayFrameSpikeSeconds, 0.5F);

  // Two extras remain of these four calls: the misspelt "enableAudio" and "Speed", whose second
  // value replaces the first. The empty name is dropped.
  settings.Set("enableAudio", "false");
  settings.Set("Speed", "7.5");
  settings.Set("Speed", "8");
  settings.Set("", "nobody's");
  EXPECT_EQ(settings.GetExtras().size(), 2U);
  EXPECT_TRUE(settings.EnableAudio) << "names are exact";
  EXPECT_EQ(settings.GetExtra("enableAudio", ""), "false");
  EXPECT_EQ(settings.GetExtraInt("Speed", 7), 8);
  EXPECT_EQ(settings.GetExtraInt("enableAudio", 7), 7);
  EXPECT_EQ(settings.GetExtraInt("None", 7), 7);
}

TEST(Settings, LoadPreferencesAndMarkThePlayersChoicesAsUserDefined) {
  Pellix::TestApplication application;
  Preferences::SetText(PrefConstants::PREF_SERVER_REGION, "eu");
  // Being stored and being user-defined are separate: this one takes effect without the mark,
  // while `MatchImmediate` below gets the mark although its 2 reads as false.
  Preferences::SetText(PrefConstants::PREF_LOG_NETWORK, "t");
  Preferences::SetText(PrefConstants::PREF_IS_BOT_MATCH, "false");
  Preferences::SetInt(PrefConstants::PREF_MATCH_IMMEDIATE, 2);
  // The text "null" counts as nothing stored, so the setting stays empty and unmarked.
  Preferences::SetText(PrefConstants::PREF_MATCH_ROOM_NAME, "null");
  Preferences::SetText(PrefConstants::PREF_LOCAL_WEBSERVER_URL, "");
  Preferences::SetText(PrefConstants::PREF_CONTENT_MODE, "remote");
  Preferences::SetText("playerNameDEV02", "Ann");
  Settings settings;
  // The key of the stored name ends in the environment, so this must be set before the preferences
  // are loaded.
  settings.SelectedEnv = "DEV02";
  settings.LoadPreferences();
  EXPECT_EQ(settings.RelaySelectedRegion, "eu");
  EXPECT_TRUE(settings.IsUserDefined("RelaySelectedRegion"));
  EXPECT_TRUE(settings.LogNetwork);
  EXPECT_FALSE(settings.IsUserDefined("LogNetwork"));
  EXPECT_TRUE(settings.IsBotMatch) << "being there is enough";
  EXPECT_FALSE(settings.MatchImmediate);
  EXPECT_TRUE(settings.IsUserDefined("MatchImmediate"));
  EXPECT_EQ(settings.MatchRoomName, "");
  EXPECT_FALSE(settings.IsUserDefined("MatchRoomName"));
  EXPECT_FALSE(settings.IsUserDefined("ArenaMapId")) << "nothing is stored for it";
  EXPECT_EQ(settings.LocalWebHost, "localhost") << "an empty host is none";
  EXPECT_EQ(settings.ContentMode, "Remote");
  EXPECT_EQ(settings.PlayerName, "Ann");
}

TEST(Settings, LoadLaunchArgumentsExceptSecrets) {
  Pellix::TestApplication application;
  Settings settings;
  // The first two arguments have no "=" and are passed over silently; the single error comes from
  // the secret.
  settings.LoadLaunchParameters(
      std::vector<std::string>{"vantor", "--data", "ArenaMapId=forge", "TarvoSharedSecret2=x"});
  EXPECT_EQ(settings.ArenaMapId, "forge");
  EXPECT_TRUE(settings.IsUserDefined("ArenaMapId"));
  EXPECT_EQ(settings.TarvoSharedSecret2, "");
  EXPECT_EQ(application.GetErrors().size(), 1U);

  // Counted from here, since the earlier load may have warned too.
  const size_t warnings = application.GetWarnings().size();
  settings.LoadLaunchParameters(std::vector<std::string>{"BotLevel=3", "PvpScoreLimit=3"});
  EXPECT_EQ(application.GetWarnings().size(), warnings + 1) << "one of them is read by nobody";
  settings.LoadLaunchParameters(std::vector<std::string>{"IsHeadlessServer=true"});
  EXPECT_EQ(application.GetErrors().size(), 2U) << "a server without its secret says so";
}

TEST(Settings, RefuseInvalidArgumentsAndSuggestTheNearestName) {
  EXPECT_EQ(Settings::RefuseArgument("EnableAudio", "off"), std::nullopt);
  EXPECT_EQ(Settings::RefuseArgument("PvpTimeLimit", "40"), std::nullopt);
  EXPECT_EQ(Settings::RefuseArgument("PvpTimeLimit", "abc"),
            "PvpTimeLimit takes a whole number, not \"abc\"");
  // The slips are wrong case, a lost letter, two swapped letters and a needless prefix.
  for (const std::string slip : {"enableaudio", "EnableAudi", "EnabelAudio", "IsEnableAudio"}) {
    EXPECT_EQ(Settings::RefuseArgument(slip, "true"),
              "There is no setting \"" + slip + "\"; the nearest is \"EnableAudio\"");
  }
}

}  // namespace
}  // namespace Vantor
