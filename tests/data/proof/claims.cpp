/*
 * Reads lines of a small language into claims about table paths and finds the claims that hold for
 * a given path. A line with "is" defines a shape; other lines become a claim, stored once and
 * filed under the last name of its path. Lookups go through that file and keep their answer for
 * each path, so the lines have to be read before the first lookup: a later one would not reach an
 * answer already kept.
 */
#include "data/proof/claims.h"

#include "value/error.h"

#include <algorithm>

namespace quest::test {

namespace {

std::string lastName(const std::string& path) {
    // Without a point rfind gives npos, which wraps to 0 when 1 is added, so the whole path is
    // returned.
    return path.substr(path.rfind('.') + 1);
}

// The order of the words is fixed: "along" comes before "within". The latter takes every name up
// to "except", which is left for the caller.
void readOrder(Words& words, Claim& claim) {
    if (words.take("along")) claim.along = words.next();
    if (!words.take("within")) return;
    while (!words.atEnd() && !words.isAt("except")) claim.within.push_back(words.next());
}

void readWhatItHas(Words& words, Claim& claim) {
    if (words.take("broken")) {
        words.expect("markup");
        claim.kind = Claim::BROKEN_MARKUP;
    } else if (words.take("holes")) {
        claim.kind = Claim::HOLES;
    } else {
        const std::string count = words.next();
        // This comes before the conversion because std::stoul would read "12abc" as 12 and accept
        // a sign.
        if (count.find_first_not_of("0123456789") != count.npos) error("'" + count + "' is no count");
        claim.count = std::stoul(count);
        claim.kind = words.take("rows") ? Claim::ROWS : Claim::KEYS;
        if (claim.kind == Claim::KEYS) words.expect("keys");
    }
}

}

bool matches(std::string_view pattern, std::string_view path) {
    const size_t star = pattern.find('*');
    if (star == pattern.npos) return pattern == path;
    if (!path.starts_with(pattern.substr(0, star))) return false;
    const std::string_view rest = pattern.substr(star + 1);
    // A final star stops at a point: "a.*" matches "a.b" but not "a.b.c".
    if (rest.empty()) return path.find('.', star) == path.npos;
    // The search for the ending starts behind the prefix, so the two can't share letters: "ab*bc"
    // does not match "abc".
    if (rest.find('*') == rest.npos) return path.substr(star).ends_with(rest);
    // With more stars to come, each place where the first one could end is tried.
    for (size_t start = star; start < path.size(); ++start)
        if (matches(rest, path.substr(start))) return true;
    return false;
}

void Claims::read(std::string_view line, const std::string& origin) {
    Words words(line);
    if (words.atEnd()) return;
    Claim claim = {.origin = origin, .path = words.next()};
    if (words.take("is")) {
        shapes_.define(claim.path, shapes_.read(words));
    } else {
        readVerb(words, claim);
        // Claims about faults list their rows after "in", the others after "except". Either way a
        // row starts as false, not yet found faulty.
        const bool tells_of_faults = claim.kind == Claim::BROKEN_MARKUP || claim.kind == Claim::HOLES;
        if (words.take(tells_of_faults ? "in" : "except"))
            while (!words.atEnd()) claim.exceptions[words.next()] = false;
        const std::string name = lastName(claim.path);
        // The deque keeps its elements in place as it grows, so these pointers stay valid. The
        // path "a.*.c" is filed under "c", but "a.b*" under "*", as its last name can't be looked
        // up directly.
        by_last_name_[name.find('*') == name.npos ? name : "*"].push_back(&all_.emplace_back(claim));
    }
    if (!words.atEnd()) error("'" + words.next() + "' is not expected here");
}

void Claims::readVerb(Words& words, Claim& claim) {
    // The kind stays at its default, NAMES.
    if (words.take("=")) {
        claim.shape = shapes_.read(words);
    } else if (words.take("keyed")) {
        words.expect("by");
        claim.kind = Claim::KEYED_BY;
        claim.shape = shapes_.read(words);
    } else if (words.take("captions")) {
        claim.kind = Claim::CAPTIONS;
        claim.field = words.next();
        if (words.take("in")) claim.table = words.next();
    } else if (words.take("rises")) {
        claim.kind = Claim::RISES;
        readOrder(words, claim);
    } else if (words.take("never")) {
        words.expect("falls");
        claim.kind = Claim::NEVER_FALLS;
        readOrder(words, claim);
    } else if (words.take("sums")) {
        claim.kind = words.take("earlier") ? Claim::SUMS_EARLIER : Claim::SUMS;
        claim.field = words.next();
        readOrder(words, claim);
    } else {
        words.expect("has");
        readWhatItHas(words, claim);
    }
}

const std::vector<Claim*>& Claims::about(const std::string& path) {
    // An answer is kept even if it is empty. The reference handed out stays valid when further
    // paths are added to the map.
    const auto [known, is_new] = by_path_.try_emplace(path);
    std::vector<Claim*>& claims = known->second;
    if (!is_new) return claims;
    Claim* naming = nullptr;
    for (const std::string& name : {lastName(path), std::string("*")}) {
        for (Claim* claim : by_last_name_[name]) {
            if (!matches(claim->path, path)) continue;
            // Claims of other kinds all apply, while those that name compete. The longest pattern
            // wins, and of equally long ones the first found.
            if (claim->kind != Claim::NAMES)
                claims.push_back(claim);
            else if (!naming || claim->path.size() > naming->path.size())
                naming = claim;
        }
    }
    if (naming) claims.push_back(naming);
    return claims;
}

Claim* Claims::find(Claim::Kind kind, const std::string& path) {
    const std::vector<Claim*>& claims = about(path);
    const auto found = std::ranges::find(claims, kind, &Claim::kind);
    return found == claims.end() ? nullptr : *found;
}

}
