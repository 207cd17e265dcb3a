#pragma once

#include "player_meta/alliance/alliance_msg.h"
#include "ui/bindings/template_alliance_chat_elements.h"
#include "ui/bindings/template_alliance_chat_system_elements.h"

/// Fills in the rows of an alliance's chat. `item` is a `TemplateAllianceChatElements` for players'
/// messages, and a `TemplateAllianceChatSystemElements` for all others.
namespace Vantor::AllianceMsgItems {

/// A click on a member's picture sends `AllianceChatAvatarClicked` with his id. Requests to join
/// have buttons to accept or reject them if the player may do so.
void Refresh(GeneratedElements& item, const AllianceMsg& msg);
void UpdateTimestamp(GeneratedElements& item, const AllianceMsg& msg);

}  // namespace Vantor::AllianceMsgItems
