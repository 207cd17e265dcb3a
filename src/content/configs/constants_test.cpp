#include <gtest/gtest.h>

#include <cstdlib>

#include "content/configs/auth_constants.h"
#include "content/configs/environment_constants.h"
#include "content/configs/pref_constants.h"
#include "content/configs/secrets.h"
#include "content/configs/settings.h"
#include "platform/system/files.h"
#include "testing/test_application.h"

namespace Vantor {
namespace {

TEST(Constants, AreFoundByTheirNameInAnyCase) {
  using Environment = EnvironmentConstants;
  EXPECT_STREQ(Environment::GetValue<const char*>("environment_name").value_or(""), "PROD");
  EXPECT_EQ(Environment::GetValue<int32_t>("Content_Port_Local"), 1080);
  EXPECT_STREQ(Environment::GetServerByName("remote").value_or(""), Environment::SERVER_REMOTE);
  EXPECT_EQ(Environment::GetServerByName("prod"), std::nullopt);
  EXPECT_FALSE(Environment::GetRealAuthByName("")) << "REAL_AUTH itself is no environment's";
  EXPECT_STREQ(AuthConstants::GetSluicewayUserByName(""), "");
}

TEST(PrefConstants, PlayerKeysIncludeTheDeviceAndEnvironment) {
  Pellix::TestApplication application;
  Settings settings;
  EXPECT_EQ(PrefConstants::GetPlayerSecretPref(), "tarvoPlayerSecretPROD");
  settings.DeviceId = "tablet";
  settings.SelectedEnv = "DEV02";
  EXPECT_EQ(PrefConstants::GetPlayerIdPref(), "tarvoPlayerIdtabletDEV02");
}

TEST(Secrets, ComeFromTheEnvironmentOrElseFromTheirFile) {
  const Pellix::TemporaryFolder shipped;
  Pellix::TestApplication application({.ShippedFolder = shipped.GetPath()});
  EXPECT_EQ(Secrets::GetSecretValue("door"), "");
  Pellix::Files::WriteAll(
      shipped.GetPath() + "/secrets",
      Pellix::AsBytes("DOORBELL=ring\nDOOR=a=b\r\nCLIENT_GAE_AUTH_HEADER=GAE 1"));
  EXPECT_EQ(Secrets::GetSecretValue("door"), "a=b");
  EXPECT_EQ(Settings().ClientGaeAuthHeader, "GAE 1");
  setenv("VANTOR_DOOR", "open", 1);
  EXPECT_EQ(Secrets::GetSecretValue("door"), "open");
  unsetenv("VANTOR_DOOR");
}

}  // namespace
}  // namespace Vantor
