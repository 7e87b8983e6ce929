"""Writes data/tables/affixcount.csv: names that the dice suggests for a team."""

from tablefile import read_table, write_table

# The first and the second half of a name, by language. Every pair has to go together: where adjectives have a gender,
# all animals share it.
WORDS = {
    "Name": ("""Amber Brave Bright Bronze Calm Clever Copper Dawn Dusk Ember Fierce Frost Gentle Golden Gray Happy
                Hidden Iron Ivory Jade Keen Lucky Merry Misty Noble Quick Quiet Red River Silver Sky Sly Snow Stone
                Storm Sunny Swift Velvet Wild Winter""",
             """Badger Bear Crane Crow Drake Eagle Falcon Finch Fox Hare Hawk Heron Lance Lark Lion Lynx Mole Moth
                Otter Owl Pike Raven Robin Rook Sage Stag Thorn Tiger Wolf Wren"""),
    "de-DE": ("""Frost Silber Nebel Kupfer Mond Sonnen Feuer Schnee Wald Berg Fels Fluss Nacht Morgen Blitz Wind Stern
                 Moor Rost Salz Eis Glut Samt Zimt Honig Wolken""",
              """fuchs bär wolf dachs otter luchs falke adler rabe eule igel hirsch habicht kranich reiher specht
                 tiger löwe marder biber drache fink hecht molch spatz"""),
    "ko-KR": ("은빛 서리 안개 폭풍 황금 강철 달빛 햇살 불꽃 눈꽃 숲속 바위 강가 새벽 구리 번개 바람 별빛 구름 호수",
              "여우 곰 늑대 오소리 수달 스라소니 매 독수리 까마귀 부엉이 고슴도치 사슴 토끼 두루미 호랑이 사자 비버 용 제비 참새"),
    "pt-BR": ("Urso Lobo Tatu Lince Falcão Corvo Gavião Tigre Leão Puma Castor Pardal Tucano Galo Gato Sapo Jacaré "
              "Dragão Texugo Cervo",
              "Bravo Veloz Calmo Feroz Astuto Alegre Gentil Leal Nobre Sereno Valente Sortudo Dourado Ligeiro Ágil "
              "Sábio Tímido Teimoso Risonho Esperto"),
    "ru-RU": ("Смелый Тихий Хитрый Быстрый Дикий Серый Белый Рыжий Ночной Лесной Ясный Гордый Зоркий Добрый Чуткий "
              "Снежный Весёлый Мудрый Горный Речной",
              "Барс Волк Лис Бобр Ёж Кот Ворон Сокол Филин Медведь Тигр Лев Енот Барсук Журавль Орёл Дракон Олень "
              "Заяц Ястреб"),
    "tr-TR": ("Gümüş Altın Demir Bakır Çelik Cesur Sakin Hızlı Neşeli Kurnaz Yabani Gizli Sessiz Kızıl Gri Beyaz Mavi "
              "Uykulu Şanslı Asil",
              "Tilki Ayı Porsuk Samur Vaşak Şahin Kartal Kuzgun Baykuş Kirpi Geyik Tavşan Turna Kaplan Aslan Kunduz "
              "Ejder Serçe Balık"),
}
LONGEST = 13
MOST = 320


def names_of(first, second, forbidden):
    # Neighbours in the list share no word.
    pairs = (start + second[(place * 7 + turn * 11) % len(second)]
             for turn in range(len(second)) for place, start in enumerate(first))
    return [name for name in dict.fromkeys(pairs)
            if len(name) <= LONGEST and not any(word in name.lower() for word in forbidden)]


def main():
    forbidden = [row["Word"].lower() for row in read_table("dirtywords")]
    names = [names_of(first.split(), second.split(), forbidden) for first, second in WORDS.values()]
    rows = [{"Number": number, **dict(zip(WORDS, row))} for number, row in enumerate(zip(*names), 1)]
    write_table("affixcount", {"Number": "KN", **dict.fromkeys(WORDS, "S")}, rows[:MOST])
