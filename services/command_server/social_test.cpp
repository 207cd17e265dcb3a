// Links between players and their accounts of the game services.

#include <gtest/gtest.h>

#include "backend/args/account_args.h"
#include "platform/device/game_services_wrapper.h"
#include "platform/system/crypto.h"
#include "services/command_server/backend_fixture.h"
#include "services/command_server/social_links.h"

namespace Vantor {
namespace {

using namespace TarvoShared;

// Signs players in with made-up tokens. Each test gets a new fixture, so Ann and Ben start without
// links.
struct SocialTest : BackendFixture {
  template <class Args = SocialAccountArgs>
  static Args SignIn(std::string_view token, std::string_view account = {}) {
    Args args;
    args.NetworkKey = "googlePlay";
    args.NetworkCredentials.emplace();
    // By default, the account's name is the hash of its token, so equal tokens always mean the
    // same account. Passing `account` combines a token with the name of another account.
    const std::string own = Crypto::ToHex(Crypto::Sha256(AsBytes(token)));
    args.NetworkCredentials->Add("playerAcctId", account.empty() ? own : std::string(account));
    args.NetworkCredentials->Add("authToken", std::string(token));
    return args;
  }
  static int32_t Link(TestPlayer& player, std::string_view token) {
    return player.Send("player.social.network.associate", SignIn(token)).Status;
  }
  static SocialAccountPlayerIdResult Find(TestPlayer& player, std::string_view token) {
    return Read<SocialAccountPlayerIdResult>(
        player.Send("player.social.network.getPlayerId", SignIn(token)).Result.Text);
  }

  TestPlayer Ann = AddPlayer();
  TestPlayer Ben = AddPlayer();
};

// Linking the same account again succeeds. Status 768 means here that the account belongs to
// another player, and 769 that the player already has a different account.
TEST_F(SocialTest, ASocialAccountCannotBeLinkedToASecondPlayer) {
  EXPECT_EQ(Find(Ann, "a").PlayerId, std::nullopt);
  EXPECT_EQ(Link(Ann, "a"), 0);
  EXPECT_EQ(Link(Ann, "a"), 0);
  EXPECT_EQ(Link(Ben, "a"), 768);
  EXPECT_EQ(Link(Ann, "b"), 769);
  // Whoever signs in to the account gets the linked player's id and secret, even from another
  // player's session.
  const SocialAccountPlayerIdResult found = Find(Ben, "a");
  EXPECT_EQ(found.PlayerId, Ann.Id);
  EXPECT_EQ(found.PlayerSecret, Ann.Secret);
}

// Ben has a link of his own first, so this also covers that the moved account replaces it.
TEST_F(SocialTest, ASocialAccountCanBeMovedToAnotherPlayer) {
  Link(Ann, "a");
  Link(Ben, "b");
  const auto move = [&](const std::string& from) {
    auto args = SignIn<ReassociateSocialArgs>("a");
    args.OtherPlayerId = from;
    return Ben.Send("player.social.network.reassociate", std::move(args)).Status;
  };
  // The request must name the player who currently has the account; otherwise nothing moves.
  EXPECT_EQ(move("somebody else"), 768);
  EXPECT_EQ(move(Ann.Id), 0);
  EXPECT_EQ(Find(Ann, "a").PlayerId, Ben.Id);
  EXPECT_EQ(Find(Ann, "b").PlayerId, std::nullopt);

  // Names only the network, not the account, because the server finds the link by the player who
  // sends the command.
  SocialDisasscoiateArgs unlink;
  unlink.NetworkKey = "googlePlay";
  EXPECT_EQ(Ben.Send("player.social.network.disassociate", std::move(unlink)).Status, 0);
  EXPECT_EQ(Find(Ann, "a").PlayerId, std::nullopt);
}

// The account is linked first, so that a refusal can't be mistaken for an account without a
// player. The first case uses the token of one account with the name of another, and the last one
// has no credentials at all.
TEST_F(SocialTest, ASocialAccountCanOnlyBeUsedWithItsToken) {
  Link(Ann, "a");
  const std::string account = Crypto::ToHex(Crypto::Sha256(AsBytes("a")));
  for (const auto& args :
       {SignIn("b", account), SignIn("", account), SignIn(""), SocialAccountArgs()}) {
    const auto reply = Ben.Send("player.social.network.getPlayerId", SocialAccountArgs(args));
    EXPECT_EQ(reply.Status, static_cast<int32_t>(GameStatus::InvalidArgument));
    EXPECT_EQ(reply.Result.Text, "{}");
  }
}

// Ann links under the older name only. The alias then leads the newer name to that same link, for
// finding, linking again and moving it.
TEST_F(SocialTest, SocialAccountsLinkedByOlderGameVersionsWorkInAllVersions) {
  const GameServicesAccount older("heron at pier");
  const GameServicesAccount newer(older.Harden());
  Link(Ann, older.Token);
  EXPECT_TRUE(SocialLinks::AddAlias(*Backend));
  // The only link has an alias by now, so there is nothing left to add.
  EXPECT_FALSE(SocialLinks::AddAlias(*Backend));
  EXPECT_EQ(Find(Ben, older.Token).PlayerId, Ann.Id);
  EXPECT_EQ(Find(Ben, newer.Token).PlayerId, Ann.Id);
  EXPECT_EQ(Link(Ann, newer.Token), 0) << "it is the account that she has";

  auto move = SignIn<ReassociateSocialArgs>(newer.Token);
  move.OtherPlayerId = Ann.Id;
  EXPECT_EQ(Ben.Send("player.social.network.reassociate", std::move(move)).Status, 0);
  // Moving the account by its newer name must also change what older versions find.
  EXPECT_EQ(Find(Ann, older.Token).PlayerId, Ben.Id);
}

TEST_F(SocialTest, LimitsPasswordGuesses) {
  Link(Ann, "a");
  // Sends 100 requests with the wrong tokens "0" to "49", half of them through each command,
  // because the answers of both tell whether an account is linked.
  for (int i = 0; i < 50; i++) {
    for (const char* action : {"getPlayerId", "associate"}) {
      Ben.Send(Format("player.social.network.{0}", action), SignIn(std::to_string(i)));
    }
  }
  const auto find = [&](TestPlayer& player) {
    return player.Send("player.social.network.getPlayerId", SignIn("a")).Status;
  };
  EXPECT_NE(find(Ben), 0) << "it would tell, if it were the right one";
  // Status 768 would reveal that the account exists, so a blocked player must get a different one.
  EXPECT_NE(Link(Ben, "a"), 768);
  EXPECT_EQ(find(Ann), 0) << "her own is no secret to her";
  Pass(3600);
  // The limit wears off with time, after which the right token works again.
  EXPECT_EQ(find(Ben), 0);
}

}  // namespace
}  // namespace Vantor
