#include <utility>

#include "services/command_server/command.h"
#include "shared_support/dates.h"

namespace Vantor {

namespace {

using namespace TarvoShared;

Account RequireAccount(Call& call, const OptionalText& id) {
  std::optional<Account> account = Account::Find(call.Backend, View(id));
  Require(account.has_value(), GameStatus::PlayerNotFound, "There is no such player");
  return std::move(*account);
}

PlayerModel GetAccount(Call& call, const PlayerIdArgs& args) {
  return *RequireAccount(call, args.PlayerId).Player;
}

void Grow(Call& call, const GrowArgs& args) {
  if (args.PlayerId) {
    call.Account.emplace(call.Backend, RequireAccount(call, args.PlayerId), call.Now).Grow(args);
  } else {
    call.Backend.NewAccounts = args;
  }
}

void SetClock(Call& call, const SetClockArgs& args) {
  const int64_t time = args.Date ? Portway::SharedUtils::ParseEpoch(*args.Date) : call.Now;
  call.Backend.Clock.Set(time + int64_t{args.PlusSeconds} * 1000);
}

void Fail(Call& call, const FailArgs& args) {
  Require(args.Action && EnumTable<FaultKind>::Find(View(args.Kind)), GameStatus::InvalidArgument,
          "A fault needs an action and a kind");
  call.Backend.Faults[*args.Action] = args;
}

void SetClientSettings(Call& call, const GetClientSettingsResult& settings) {
  call.Backend.ClientSettings = settings;
}

void SetDirector(Call& call, const Tarvo::DirectorResult& wanted) {
  Tarvo::DirectorResult& director = call.Backend.Director;
  director.ShouldForceUpdate = wanted.ShouldForceUpdate;
  director.IsGameDown = wanted.IsGameDown;
  director.GameDownMessage = wanted.GameDownMessage;
}

}  // namespace

Commands GetLocalCommands() {
  using enum Sender;
  return {
      {"local.getAccount", Tester, GetAccount},
      {"local.grow", Tester, Grow},
      {"local.setClock", Tester, SetClock},
      {"local.fail", Tester, Fail},
      {"local.setClientSettings", Tester, SetClientSettings},
      {"local.setDirector", Tester, SetDirector},
  };
}

}  // namespace Vantor
