#pragma once

#include "core/controller.h"
#include "core/events.h"
#include "lookups/item_data.h"

namespace quest {

struct MailEvent {
    static constexpr std::string_view ARRIVED = "MailEvent.ARRIVED";
};

/// A letter lists its members once; that is enough to read it from a server message.
struct Letter {
    int id = 0;
    std::string title;
    int gift = 0; // an item
    template<class Visit>
    void members(Visit&& visit) {
        visit("id", id), visit("title", title), visit("gift", gift);
    }
};

/// The player's letters.
class MailController : public Singleton<MailController, BaseController> {
public:
    MailController() {
        registerProtocals = [this] { RegisterProtocal(10800, "handle10800"); };
    }

    std::vector<Letter> letters;

    void takeGift(int letter) { SendProtocal(10801, Table::record({{"id", letter}})); }
    std::string giftName(const Letter& letter) const { return std::string(itemRow(letter.gift).name()); }

    /// A letter has come.
    void handle10800(const Letter& letter) {
        letters.push_back(letter);
        GlobalEvent::getInstance().Fire(MailEvent::ARRIVED, letter.id);
    }
};

inline void publishMail(Names& names) {
    names.singleton<MailController, BaseController>("MailController")
        .method("takeGift", &MailController::takeGift)
        .method("handle10800", &MailController::handle10800);
}

}
