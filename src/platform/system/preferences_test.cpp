/*
 * Starts test applications on temporary folders to check how preferences survive a restart, a
 * damaged file, a file that cannot be read and one that cannot be written. Each test has its own
 * folder, so no stored file carries over.
 */
#include "platform/system/preferences.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <filesystem>

#include "platform/system/files.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

TEST(Preferences, KeepTheirTypesAfterARestart) {
  const TemporaryFolder folder;
  {
    TestApplication application({.DataFolder = folder.GetPath()});
    Preferences::SetInt("level", -7);
    Preferences::SetFloat("effectsVolume", 0.1F);
    // The key ends in a backslash and an "n", not in a line break. Its escaped form is `a\=b\\n`,
    // which must not be read back as a line break.
    Preferences::SetText("a=b\\n", "two\nlines = one \\ text");
    Preferences::SetText("gone", "x");
    Preferences::Remove("gone");
    application.Step();
  }
  // The first application ended with its scope, so these values can only come from the file.
  TestApplication application({.DataFolder = folder.GetPath()});
  EXPECT_EQ(Preferences::GetInt("level"), -7);
  EXPECT_EQ(Preferences::GetFloat("effectsVolume"), 0.1F);
  EXPECT_EQ(Preferences::GetText("a=b\\n"), "two\nlines = one \\ text");
  EXPECT_FALSE(Preferences::Has("gone"));
  EXPECT_EQ(Preferences::GetText("level", "fallback"), "fallback") << "another type";

  struct stat status {};
  stat((folder.GetPath() + "/preferences").c_str(), &status);
  EXPECT_EQ(status.st_mode & 0777, 0600U) << "the file holds a secret";
}

TEST(Preferences, KeepTheReadableLinesOfADamagedFile) {
  const TemporaryFolder folder;
  const std::string path = folder.GetPath() + "/preferences";
  // Three lines are malformed: "many" is no number, "nonsense" has no blank after its first
  // letter, and "f vol" lacks the "=". Together they give one error.
  const std::string damaged = "t id=abc\ni level=many\nnonsense\ni stars=3\nf vol";
  Files::WriteAll(path, AsBytes(damaged));
  TestApplication application({.DataFolder = folder.GetPath()});
  EXPECT_EQ(Preferences::GetText("id"), "abc");
  EXPECT_EQ(Preferences::GetInt("stars"), 3);
  EXPECT_FALSE(Preferences::Has("level"));
  EXPECT_EQ(application.GetErrors().size(), 1U);
  EXPECT_EQ(AsText(Files::ReadAll(path + ".damaged")), damaged);
}

TEST(Preferences, NeverOverwriteAnUnreadableFile) {
  const TemporaryFolder folder;
  const std::string path = folder.GetPath() + "/preferences";
  // Not even an administrator can read this.
  std::filesystem::create_symlink("/proc/self/mem", path);
  // Loading fails on the link's target, which is reported once and blocks the writes that `Step`
  // and `Save` would cause below.
  TestApplication application({.DataFolder = folder.GetPath()});
  EXPECT_EQ(application.GetErrors().size(), 1U);
  Preferences::SetInt("level", 2);
  application.Step();
  EXPECT_FALSE(Preferences::Save());
  EXPECT_TRUE(std::filesystem::is_symlink(path));
}

TEST(Preferences, StayInMemoryIfTheyCannotBeWritten) {
  const TemporaryFolder folder;
  // Starts before the folder below exists, so that loading succeeds and only the later write can
  // fail.
  TestApplication application({.DataFolder = folder.GetPath()});
  // A folder in the file's place: not even an administrator can replace it.
  Files::CreateFolder(folder.GetPath() + "/preferences/full");
  Preferences::SetInt("level", 2);
  Preferences::Save();
  EXPECT_EQ(application.GetErrors().size(), 1U);
  EXPECT_EQ(Preferences::GetInt("level"), 2);
}

}  // namespace
}  // namespace Pellix
