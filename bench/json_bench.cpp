/*
 * Times the typed account serializer against plain RapidJSON on the same account, once for reading
 * and once for writing. `MakeAccount` builds a player model through `Fill`, and `GetDocument`
 * turns it into the text that both readers parse. `WriteDocument` parses that text into a tree and
 * writes it again, while `WriteRecords` starts from the model itself. Setup stays outside the
 * timed loops, so each ratio compares single passes.
 */
#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <memory>
#include <string>

#include "backend/json/generic_serializer.h"
#include "backend/player_model_serializer.h"
#include "compare.h"
#include "player_model/model/player_model.h"

namespace Pellix {
namespace {

using namespace Vantor::TarvoShared;
using Vantor::Tarvo::PlayerModelSerializer;

/// `make` creates a value from its key and number.
template <class T>
void Fill(RecordMap<T>& map, const std::string& prefix, int count, auto&& make) {
  // The key goes into the map and also to `make`, so a record that holds its own ID agrees with
  // its key: with the prefix "character_", the third record is "character_2" in both places.
  for (int i = 0; i < count; i++) {
    const std::string uid = prefix + std::to_string(i);
    map.Add(uid, std::make_shared<T>(make(uid, i)));
  }
}

/// An account of 200 KB, like that of a player who has nearly everything.
PlayerModel MakeAccount() {
  constexpr int64_t kNow = 1'700'000'000'000;
  PlayerModel player;
  player.AccountDetails->Name = "Somebody";
  player.TimeZoneOffset = -5.5;
  Fill(player.Inventory->Items, "item_shard_", 1100, [](const std::string& uid, int i) {
    return InventoryItem{uid, i * 37};
  });
  Fill(player.Characters, "character_", 250, [](const std::string& uid, int i) {
    return CharacterData{uid, kNow + i, 0, i * 1000, i % 60, i % 6};
  });
  // Mission 5 gets 5 % 4 = 1, kNow + 5, kNow and false. The key is ignored, since these records
  // don't hold it.
  Fill(player.Campaign->MissionResults, "mission_", 700, [](const std::string&, int i) {
    return MissionResult{i % 4, kNow + i, kNow, i % 2 == 0};
  });
  Fill(player.PersistentOperations->OperationTaskList, "operation_persistent_", 150,
       [](const std::string& uid, int i) {
         return OperationProgress{uid, i * 11, false, i % 5};
       });
  for (int i = 0; i < 100; i++) {
    player.CompletedTutorials.push_back("Script_tutorial_" + std::to_string(i));
  }
  return player;
}

const std::string& GetDocument() {
  // Built on the first call and kept until the program ends. Callers fetch it before their loops,
  // so this cost isn't timed.
  static const std::string kDocument = PlayerModelSerializer::Serialize(MakeAccount());
  return kDocument;
}

// `ReadRecords` and `ReadDocument` also measure the destruction of their results.

void ReadRecords(benchmark::State& state) {
  const std::string& text = GetDocument();
  for ([[maybe_unused]] const auto _ : state) {
    const auto player = Corvane::Tarvo::GenericDeserializer::Deserialize<PlayerModel>(text);
    benchmark::DoNotOptimize(&player);
  }
}

void ReadDocument(benchmark::State& state) {
  const std::string& text = GetDocument();
  for ([[maybe_unused]] const auto _ : state) {
    rapidjson::Document document;
    document.Parse(text.c_str());
    benchmark::DoNotOptimize(&document);
  }
}

void WriteRecords(benchmark::State& state) {
  const PlayerModel player = MakeAccount();
  for ([[maybe_unused]] const auto _ : state) {
    benchmark::DoNotOptimize(PlayerModelSerializer::Serialize(player));
  }
}

void WriteDocument(benchmark::State& state) {
  rapidjson::Document document;
  document.Parse(GetDocument().c_str());
  for ([[maybe_unused]] const auto _ : state) {
    // A new buffer for each pass starts empty; a shared one would keep growing, since the writer
    // appends.
    rapidjson::StringBuffer buffer;
    rapidjson::Writer<rapidjson::StringBuffer> writer(buffer);
    document.Accept(writer);
    benchmark::DoNotOptimize(buffer.GetString());
  }
}

}  // namespace

void RegisterJsonBenchmarks() {
  Compare("Account of 200 KB read from JSON", ReadRecords, "read into a RapidJSON document",
          ReadDocument);
  Compare("Account of 200 KB written as JSON", WriteRecords, "written from a RapidJSON document",
          WriteDocument);
}

}  // namespace Pellix
