#include "lookups/publish.h"

#include "core/data.h"
#include "core/modules.h"
#include "lookups/common_goods_type.h"
#include "lookups/item_data.h"
#include "lookups/partner_calculate.h"

namespace quest {

void publishLookups(Names& names) {
    Modules& modules = theModules();
    modules.extend("config/item_data",
                   [](Table& space) { space.set("data_get_data", makeFunction(data_get_data)); });
    modules.extend("config/partner_event_data", [](Table& space) {
        space.set("get_data", rowAccessor("PartnerVideoData", "data_video_info"));
    });
    modules.add("common/common_goods_type", {"CommonGoodsType"}, publishCommonGoodsType);
    names.set("PartnerCalculate",
              Table::record({{"isShowPerByStr", makeFunction(PartnerCalculate::isShowPerByStr)}}));
}

}
