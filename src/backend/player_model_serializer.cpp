#include "backend/player_model_serializer.h"

#include "backend/json/json_conversion.h"
#include "player_model/model/player_model.h"

namespace Vantor::Tarvo {

std::string PlayerModelSerializer::Serialize(const TarvoShared::PlayerModel& model) {
  // The account is written for most commands, and changes little from one to the next.
  constexpr size_t kGrowth = 1024;
  thread_local size_t last_size = 0;
  Corvane::Tarvo::JsonWriter writer({.ExpectedSize = last_size + kGrowth});
  WriteJson(writer, model);
  std::string text = writer.TakeText();
  last_size = text.size();
  return text;
}

}  // namespace Vantor::Tarvo
