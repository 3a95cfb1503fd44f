/*
 * Runs callbacks later or under guard: delayOnce goes through the global scheduler, delayRun
 * through the actions of a node, and safeCallFunc passes what a callback throws to report. The
 * delays don't guard their callbacks themselves; a caller who wants that wraps them in
 * safeCallFunc.
 */
#include "runtime/helpers/timing.h"

#include "core/build_globals.h"
#include "core/log.h"
#include "platform/scene/action.h"
#include "platform/scene/scheduler.h"
#include "platform/system/key_value_store.h"
#include "runtime/diagnostics/errors.h"
#include "services/native_layer.h"

namespace quest {

void delayOnce(std::function<void()> callback, double delay) {
    theScheduler().once(delay, std::move(callback));
}

void delayRun(Node* node, double delay, std::function<void()> callback) {
    if (!node) return;
    // The callback is the last step of an action sequence, so it is dropped when the node's
    // actions are stopped.
    node->runAction(
        act::sequence({act::delay(delay), act::call([node = Handle(node), callback = std::move(callback)] {
                           if (node && callback) callback();
                       })}));
}

namespace {

void report(const std::string& message, const std::string& trace) {
    const std::string told = "[" + std::to_string(theStore().integer("local_version")) + "," +
                             std::to_string(build().PLATFORM) + "," + build().PLATFORM_NAME + "]" + message;
    print_log(told + "\n" + trace);
    // The log is written first, and a failure to report ends here, so it can't escape from
    // safeCallFunc.
    try {
        CrashReport::getInstance().report(told, trace);
    } catch (const std::exception& failure) {
        game_print(std::string("The report of this error failed: ") + failure.what());
    }
}

}

void safeCallFunc(const std::function<void()>& callback) {
    try {
        if (callback) callback();
    } catch (const Error& failure) {
        // An Error brings its own trace; for other exceptions only the stack at this handler is
        // left to tell.
        report(failure.what(), failure.trace());
    } catch (const std::exception& failure) {
        report(failure.what(), stackTrace());
    }
}

void publishTiming(Names& names) {
    names.function("delayOnce", delayOnce);
    names.function("delayRun", delayRun);
    names.function("safeCallFunc", safeCallFunc);
}

}
