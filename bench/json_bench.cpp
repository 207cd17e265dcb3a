#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "backend/json/generic_serializer.h"
#include "compare.h"

namespace Pellix {
namespace {

using OptionalText = std::optional<std::string>;

template <class Value>
class OrderedMap {
 public:
  void Add(std::string_view key, Value value) { entries_.emplace_back(key, std::move(value)); }
  auto begin() const { return entries_.begin(); }
  auto end() const { return entries_.end(); }

 private:
  std::vector<std::pair<std::string, Value>> entries_;
};
template <class T>
using Records = OrderedMap<std::shared_ptr<T>>;

struct Item {
  OptionalText Uid;
  int32_t Quantity = 0;

  JSON_RECORD(Uid, Quantity);
};

struct Character {
  OptionalText Uid;
  int64_t NextRewardEligibleTimestamp = 0;
  int32_t Xp = 0;
  int32_t Level = 0;
  int32_t Rank = 0;
  std::vector<int32_t> SlotTiers;

  JSON_RECORD(Uid, NextRewardEligibleTimestamp, Xp, Level, Rank, SlotTiers);
};

struct Mission {
  int32_t Stars = 0;
  int64_t Time = 0;
  int64_t LastSimTime = 0;
  bool HasCompletedRivalry = false;

  JSON_RECORD(Stars, Time, LastSimTime, HasCompletedRivalry);
};

struct Account {
  OptionalText Name;
  double TimeZoneOffset = 0;
  Records<Item> Items;
  Records<Character> Characters;
  Records<Mission> Missions;
  std::vector<OptionalText> CompletedTutorials;

  JSON_RECORD(Name, TimeZoneOffset, Items, Characters, Missions, CompletedTutorials);
};

/// 200 KB in the proportions of a player who has nearly everything.
Account MakeAccount() {
  constexpr int64_t kNow = 1'700'000'000'000;
  Account account;
  account.Name = "Somebody";
  account.TimeZoneOffset = -5.5;
  for (int i = 0; i < 1200; i++) {
    const std::string uid = "item_shard_" + std::to_string(i);
    account.Items.Add(uid, std::make_shared<Item>(Item{uid, i * 37}));
  }
  for (int i = 0; i < 250; i++) {
    const std::string uid = "character_" + std::to_string(i);
    account.Characters.Add(uid, std::make_shared<Character>(Character{
                                    uid, kNow + i, i * 1000, i % 60, i % 6, {1, 2, 3, 4, 5}}));
  }
  for (int i = 0; i < 700; i++) {
    account.Missions.Add("mission_" + std::to_string(i),
                         std::make_shared<Mission>(Mission{i % 4, kNow + i, kNow, i % 2 == 0}));
  }
  for (int i = 0; i < 100; i++) {
    account.CompletedTutorials.push_back("Script_tutorial_" + std::to_string(i));
  }
  return account;
}

const std::string& GetDocument() {
  static const std::string kDocument = Corvane::Tarvo::GenericSerializer::GetJson(MakeAccount());
  return kDocument;
}

void ReadRecords(benchmark::State& state) {
  for ([[maybe_unused]] const auto _ : state) {
    const auto account = Corvane::Tarvo::GenericDeserializer::Deserialize<Account>(GetDocument());
    benchmark::DoNotOptimize(&account);
  }
}

void ReadDocument(benchmark::State& state) {
  for ([[maybe_unused]] const auto _ : state) {
    rapidjson::Document document;
    document.Parse(GetDocument().data(), GetDocument().size());
    benchmark::DoNotOptimize(&document);
  }
}

void WriteRecords(benchmark::State& state) {
  const Account account = MakeAccount();
  for ([[maybe_unused]] const auto _ : state) {
    benchmark::DoNotOptimize(Corvane::Tarvo::GenericSerializer::GetJson(account));
  }
}

void WriteDocument(benchmark::State& state) {
  rapidjson::Document document;
  document.Parse(GetDocument().data(), GetDocument().size());
  for ([[maybe_unused]] const auto _ : state) {
    rapidjson::StringBuffer buffer;
    rapidjson::Writer<rapidjson::StringBuffer> writer(buffer);
    document.Accept(writer);
    benchmark::DoNotOptimize(buffer.GetString());
  }
}

}  // namespace

void RegisterJsonBenchmarks() {
  Compare("JSON of 200 KB read into records", ReadRecords, "read into a RapidJSON document",
          ReadDocument);
  Compare("JSON of 200 KB written from records", WriteRecords, "written from a RapidJSON document",
          WriteDocument);
}

}  // namespace Pellix
