#include "gm/fixture.h"

namespace quest {
namespace {

struct DataEditorTest : GmTest {
    DataEditorTest() {
        game.the<Config>().set("Aims",
                               Table::record({{"data_aim", Table::list({row})}, {"data_aim_length", 1}}));
        game.the<Config>().set("Bets", make<Table>());
    }

    GmAdjustConfigPanel& editor() {
        gm().showConfigPanel();
        return *gm().config_panel;
    }
    template<class Cell>
    Cell& cell(const GmAdjustConfigPanel::List& list, size_t position) {
        theClock().run(0.2); // cells come one by one
        return *Handle(dynamic_cast<Cell*>(list.view->getCellByIndex(position)));
    }
    EditBox& field(size_t position) { return *cell<InputItem>(editor().fields, position).box; }
    void search(std::string_view key) {
        editor().key_input->setText(key);
        tap(*editor().search_btn);
    }
    void openRow() {
        tap(cell<configButton>(editor().namespaces, 1));
        tap(cell<subConfigButton>(editor().entries, 1));
        search("1");
    }

    const Ref<Table> row = Table::record({{"name", "a"}, {"count", 5}, {"gifts", Table::list({1, 2})}});
};

TEST_F(DataEditorTest, WritesWhatWasChangedIntoTheLoadedRow) {
    openRow();
    enter(field(1), "");
    EXPECT_EQ(row->get("name"), Value(""));
    enter(field(2), "many");
    EXPECT_EQ(row->get("count"), Value(5));
    enter(field(2), "6");
    EXPECT_EQ(row->get("count"), Value(6));

    const Value gifts = row->get("gifts");
    enter(field(3), "{1,2}");
    EXPECT_EQ(row->get("gifts"), gifts) << "it is still the same table";
    search("none");
    EXPECT_EQ(editor().fields.items->length(), 3u);
}

TEST_F(DataEditorTest, FieldsStayAsTheSearchFoundThem) {
    openRow();
    enter(field(3), "7");
    EXPECT_EQ(row->get("gifts"), Value(7));
    row->set("count", 9);
    editor().fields.view->resetCurrentItems(); // as when they scroll into view again
    EXPECT_EQ(field(2).text(), "5");
    enter(field(3), "{8}");
    EXPECT_EQ(row->get("gifts")[1], Value(8));
    search("1");
    EXPECT_EQ(field(2).text(), "9");
}

TEST_F(DataEditorTest, TicksOneNamespaceAndKeepsItsStateWhileHidden) {
    tap(cell<configButton>(editor().namespaces, 2));
    openRow();
    EXPECT_TRUE(cell<configButton>(editor().namespaces, 1).tick->isVisible());
    EXPECT_FALSE(cell<configButton>(editor().namespaces, 2).tick->isVisible());
    editor().hide();
    EXPECT_TRUE(field(1).isShown());
    tap(*editor().close_layer_btn);
    tap(cell<subConfigButton>(editor().entries, 1));
    EXPECT_EQ(code("#GmCmd.config_panel.input_item_list .. GmCmd.config_panel.key_input.text"), Value("0"));
}

TEST_F(DataEditorTest, TakesNamespacesAndCaptionsFromItsFile) {
    Files::makeFolder(theFiles().downloadPath());
    writeFile(theFiles().downloadPath() + "config_gm", R"({Config_Gm_Show = {Aims = true},
        Config_Gm_Cfg_Name = {Aims = {data_aim = "目標"}}, Config_Gm_Sym_Name = {data_aim = {count = "數量"}}})");
    openRow();
    EXPECT_EQ(editor().namespaces.items->length(), 1u);
    EXPECT_EQ(cell<subConfigButton>(editor().entries, 1).caption->text(), "目標");
    EXPECT_EQ(cell<InputItem>(editor().fields, 1).caption->text(), "name");
    EXPECT_EQ(cell<InputItem>(editor().fields, 2).caption->text(), "數量");
    EXPECT_EQ(cell<InputItem>(editor().fields, 2).caption->position().y, field(2).position().y);
}

}
}
