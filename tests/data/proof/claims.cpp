#include "data/proof/claims.h"

#include "value/error.h"

#include <algorithm>

namespace quest::test {

namespace {

std::string lastName(const std::string& path) {
    return path.substr(path.rfind('.') + 1);
}

void readOrder(Words& words, Claim& claim) {
    if (words.take("along")) claim.along = words.next();
    if (!words.take("within")) return;
    while (!words.atEnd() && !words.isAt("except")) claim.within.push_back(words.next());
}

}

bool matches(std::string_view pattern, std::string_view path) {
    const size_t star = pattern.find('*');
    if (star == pattern.npos) return pattern == path;
    if (!path.starts_with(pattern.substr(0, star))) return false;
    const std::string_view rest = pattern.substr(star + 1);
    if (rest.empty()) return path.find('.', star) == path.npos;
    if (rest.find('*') == rest.npos) return path.substr(star).ends_with(rest);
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
        if (words.take(claim.kind == Claim::BROKEN_MARKUP ? "in" : "except"))
            while (!words.atEnd()) claim.exceptions[words.next()] = false;
        const std::string name = lastName(claim.path);
        by_last_name_[name.find('*') == name.npos ? name : "*"].push_back(&all_.emplace_back(claim));
    }
    if (!words.atEnd()) error("'" + words.next() + "' is not expected here");
}

void Claims::readVerb(Words& words, Claim& claim) {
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
        for (const char* word : {"has", "broken", "markup"}) words.expect(word);
        claim.kind = Claim::BROKEN_MARKUP;
    }
}

const std::vector<Claim*>& Claims::about(const std::string& path) {
    const auto [known, is_new] = by_path_.try_emplace(path);
    std::vector<Claim*>& claims = known->second;
    if (!is_new) return claims;
    Claim* naming = nullptr;
    for (const std::string& name : {lastName(path), std::string("*")}) {
        for (Claim* claim : by_last_name_[name]) {
            if (!matches(claim->path, path)) continue;
            if (claim->kind != Claim::NAMES)
                claims.push_back(claim);
            else if (!naming || claim->path.size() > naming->path.size())
                naming = claim;
        }
    }
    if (naming) claims.push_back(naming);
    return claims;
}

}
