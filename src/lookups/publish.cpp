/*
 * Registers hand-written functions and tables. Most go through the modules, either as an addition
 * to the namespace of a config file or as a module of its own, and one goes straight into the
 * names.
 */
#include "lookups/publish.h"

#include "core/build_globals.h"
#include "core/constants.h"
#include "core/data.h"
#include "core/modules.h"
#include "lookups/common_goods_type.h"
#include "lookups/item_data.h"
#include "lookups/map_block.h"
#include "lookups/partner_calculate.h"

namespace quest {

void publishLookups(Names& names) {
    Modules& modules = theModules();
    modules.extend("config/item_data",
                   [](Table& space) { space.set("data_get_data", makeFunction(data_get_data)); });
    modules.extend("config/partner_event_data", [](Table& space) {
        space.set("get_data", rowAccessor("PartnerVideoData", "data_video_info"));
    });
    modules.extend("config/config_map_block", addWalkGridLookups);
    modules.extend("config/qrcode_data", [](Table& space) {
        const auto accounts = make<Table>();
        // The table serves as a set: each name is a key with the value true, so a script can test
        // a name without a search.
        for (const std::string& name : build().SCAN_ACCOUNTS) accounts->set(name, TRUE);
        space.set("data_acc", accounts);
    });
    modules.add("common/common_goods_type", {"CommonGoodsType"}, publishCommonGoodsType);
    names.set("PartnerCalculate",
              Table::record({{"isShowPerByStr", makeFunction(PartnerCalculate::isShowPerByStr)}}));
}

}
