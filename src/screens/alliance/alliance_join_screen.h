#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "backend/client/command.h"
#include "core/host/timers.h"
#include "screens/alliance/alliance_popup_screen.h"
#include "screens/base/game_screen.h"
#include "ui/bindings/alliance_join_elements.h"
#include "ui/bindings/template_alliance_listitem_elements.h"

namespace Vantor {

/// For players without an alliance. Lists alliances that accept members, and can search for any.
class AllianceJoinScreen final : public GameScreen<AllianceJoinElements> {
 private:
  using Row = TemplateAllianceListitemElements;
  /// A listed alliance, stored in the `Tag` of its row.
  using Result = std::shared_ptr<TarvoShared::GuildIndexResult>;

  void OnGameScreenLoaded() override;
  void OnVisibilityChanged() override;

  void ShowCrateAdvertisement();
  /// Requests the list, now and regularly: search results, or alliances that look for members.
  void RequestList(bool is_new_search = false);
  /// Schedules the next request. Called after a reply, so that requests don't pile up in an outage.
  void WaitToRequestList();
  void OnEndEditSearch(const std::string& text);
  void OnSearchOrCancelPressed();
  void OnSearchOrCancelClicked();
  /// Returns to the alliances that look for members.
  void EndSearch();
  void OnListReceived(Corvane::Tarvo::CommandCallResult& reply, bool is_new_search);
  /// Shows the list as soon as no finger is down.
  void ShowList(const std::vector<Result>& alliances, bool is_new_search);
  void AddResult(Row& row, const Result& alliance);
  /// Shows a button to join the alliance or to apply, or the reason why the player can't.
  static void ShowAction(Row& row);
  /// Shows a text in place of the button to join.
  static void ShowStatus(Row& row, std::string_view text_id);
  /// Null if the alliance isn't listed.
  Row* FindRow(std::string_view alliance_id) const;

  TemplateLoader<Row> item_template_{*this};
  Ref<AlliancePopupScreen> alliance_popup_ = AddChildScreen(CreateScreen<AlliancePopupScreen>());
  /// Empty while no search is shown.
  std::string search_;
  int first_search_frame_ = 0;
  bool is_cancel_pressed_ = false;
  TrueTimer refresh_timer_;
  TrueTimer list_timer_;
};

}  // namespace Vantor
