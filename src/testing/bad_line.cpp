#include "testing/bad_line.h"

#include <random>
#include <utility>

#include "platform/scenes/routine.h"
#include "platform/web/web_request.h"

namespace Pellix {

static Routine DeliverLate(float seconds, bool is_lost, WebRequest::Delivery deliver) {
  co_await Seconds(seconds);
  deliver(is_lost);
}

BadLine::BadLine(float seconds, float lost_share) {
  WebRequest::SetLine([=, random = std::minstd_rand()](WebRequest::Delivery deliver) mutable {
    const bool is_lost = std::generate_canonical<float, 24>(random) < lost_share;
    Routines::Start(nullptr, DeliverLate(seconds, is_lost, std::move(deliver)));
  });
}

BadLine::~BadLine() { WebRequest::SetLine(nullptr); }

}  // namespace Pellix
