#include "content/configs/joined_host.h"

#include <gtest/gtest.h>

#include "content/configs/settings.h"
#include "platform/system/exception.h"
#include "platform/web/web_address.h"
#include "platform/web/web_request.h"
#include "testing/test_application.h"
#include "testing/test_server.h"

namespace Vantor {
namespace {

TEST(JoinedHost, SetsOnlyAllowedSettingsThatThePlayerHasNotChosen) {
  Pellix::TestApplication application;
  Settings settings;
  settings.TarvoServer = "http://192.0.2.1:1080/director";
  settings.LoadLaunchParameters(std::vector<std::string>{"ArenaMapId=forge"});
  JoinedHost::Set("BotLevel", "7");
  JoinedHost::Set("ArenaMapId", "quay");
  JoinedHost::Set("RelayChatServer", "10.0.0.7:22");
  EXPECT_EQ(settings.BotLevel, 7);
  EXPECT_EQ(settings.ArenaMapId, "forge");
  EXPECT_EQ(settings.RelayChatServer, "192.0.2.1:22");
  EXPECT_EQ(application.GetErrors().size(), 0U);

  JoinedHost::Set("IsHeadlessServer", "true");
  JoinedHost::Set("ContentBaseUrl", "/etc/");
  EXPECT_FALSE(settings.IsHeadlessServer);
  EXPECT_EQ(settings.ContentBaseUrl, "");
  EXPECT_EQ(application.GetErrors().size(), 2U);
}

TEST(JoinedHost, AllItsAddressesLeadToTheJoinedMachine) {
  Pellix::TestApplication application;
  Settings settings;
  settings.TarvoServer = "http://pier:1080/director";
  const std::pair<const char*, const char*> kCases[] = {
      {"http://pier:1080/commands", "http://pier:1080/commands"},
      {"http://10.0.0.7:80/a?b=c", "http://pier:80/a?b=c"},
      {"https://ann:secret@router/", "https://pier/"},
      {"http://pier@router:80", "http://pier:80/"},
      {"http://pier:80\\@router/", "http://pier/"},
  };
  for (const auto& [named, asked] : kCases) EXPECT_EQ(JoinedHost::GetUrl(named), asked) << named;
  for (const char* other : {"/etc/passwd", "file:///etc/passwd", "ftp://pier/", "pier:1080"}) {
    EXPECT_THROW(JoinedHost::GetUrl(other), Pellix::ArgumentException) << other;
  }
  EXPECT_EQ(JoinedHost::GetServer("ws://router:5055"), "pier:5055");
  EXPECT_EQ(JoinedHost::GetUrl("") + JoinedHost::GetServer(""), "");

  // Stored links to accounts depend on this value.
  EXPECT_EQ(JoinedHost::GetPassword("heron"),
            "2BC9B718BD19D902094E04646DE1B6A6B1A03021DEF03ED00B1530D1904A3F8C");
  settings.TarvoServer = "http://127.0.0.1:1080/director";
  EXPECT_EQ(JoinedHost::GetPassword("heron"), "heron");
}

TEST(JoinedHost, KeepsTheAddressToWhichItsNameFirstResolved) {
  Pellix::TestApplication application;
  Settings settings;
  settings.TarvoServer = "http://pier:1080/director";
  const std::string password = JoinedHost::GetPassword("heron");
  EXPECT_FALSE(JoinedHost::Settle(Pellix::HostLookup("", 1)));
  ASSERT_TRUE(JoinedHost::Settle(Pellix::HostLookup("192.0.2.1", 1)));
  EXPECT_EQ(settings.TarvoServer, "http://192.0.2.1:1080/director");
  EXPECT_EQ(JoinedHost::GetUrl("http://pier:1080/commands"), "http://192.0.2.1:1080/commands");
  EXPECT_EQ(JoinedHost::GetUrl("https://pier/commands"), "https://pier/commands");
  EXPECT_EQ(JoinedHost::GetServer("pier:5055"), "192.0.2.1:5055");
  EXPECT_TRUE(JoinedHost::LookUp().IsDone()) << "a reload doesn't ask for the name again";
  EXPECT_EQ(JoinedHost::GetPassword("heron"), password) << "accounts are linked by the name";
}

TEST(JoinedHost, RequestsByHostNameUseTheFirstResolvedAddress) {
  Pellix::TestApplication application;
  Pellix::TestServer server([](auto& connection) { connection.Answer(200, "here"); });
  const std::string named = Pellix::WebAddress::WithHost(server.GetAddress(), "pier");
  Settings settings;
  settings.TarvoServer = named;
  ASSERT_TRUE(JoinedHost::Settle(Pellix::HostLookup("127.0.0.1", 1)));
  Pellix::WebRequest request(Pellix::WebRequest::Method::Get, named);
  request.Send();
  ASSERT_TRUE(application.StepUntil([&] { return request.IsDone(); }));
  EXPECT_EQ(request.GetText(), "here") << request.GetError();
}

}  // namespace
}  // namespace Vantor
