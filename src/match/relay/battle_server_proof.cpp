#include "match/relay/battle_server_proof.h"

#include "core/vantor.h"
#include "platform/system/crypto.h"

namespace Vantor {

std::string GetBattleServerProof(std::string_view shared_secret, std::string_view room) {
  const std::string subject = "battle server " + std::string(room);
  return Crypto::ToHex(Crypto::HmacSha256(AsBytes(shared_secret), AsBytes(subject)));
}

}  // namespace Vantor
